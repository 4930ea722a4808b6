/** Names of the memberships in the phone's store. A first month at a lower price is only known by its package. */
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

/** Memberships renew themselves; everything else is used up. */
export const resolveMemberPurchaseMode = (memberKey: string): 'subs' | 'in-app' =>
  /_(?:monthly_discount|monthly|yearly)$/.test(memberKey) ? 'subs' : 'in-app';
