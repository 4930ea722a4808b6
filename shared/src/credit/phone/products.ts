/** Product ids of the memberships in the App Store. Discounted first months have their id in the package. */
const IOS_MEMBER_PRODUCT_IDS: Readonly<Record<string, string>> = {
  basic_yearly: 'vostrel_basic_yearly',
  basic_monthly: 'vostrel_basic_monthly_origin',
  standard_yearly: 'vostrel_standard_yearly',
  standard_monthly: 'vostrel_standard_monthly_origin',
  premium_yearly: 'vostrel_premium_yearly',
  premium_monthly: 'vostrel_premium_monthly_origin',
};

export const resolveMemberIosProductId = (
  memberKey: string,
  ownId: string | null | undefined,
): string | undefined => ownId?.trim() || IOS_MEMBER_PRODUCT_IDS[memberKey];

const buildPointsIosProductId = (packageCode: string): string =>
  `vostrel_points_${packageCode.trim().toLowerCase().replace(/\s+/g, '_')}`;

export const resolvePointsIosProductId = (packageCode: string, ownId?: string | null): string | undefined =>
  ownId?.trim() || (packageCode.trim() ? buildPointsIosProductId(packageCode) : undefined);

/** Memberships are subscriptions; all other products are consumed. */
export const resolveMemberPurchaseMode = (memberKey: string): 'subs' | 'in-app' =>
  /_(?:monthly_discount|monthly|yearly)$/.test(memberKey) ? 'subs' : 'in-app';
