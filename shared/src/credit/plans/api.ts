import { apiCall, readBody, readList, type ApiResult } from '@/core/http';
import { listOf, number, record, text } from '@/core/http/read-record';
import { isIOS } from '@/platform/platform';

export interface MemberPackage {
  id: number;
  /** Tier and period, such as "basic_monthly_discount". */
  member_key: string;
  /** The tier's number, see `member-type.ts`. */
  member_type: number;
  title?: string | null;
  /** The plan's features, one a line; parsed in `description.ts`. */
  description?: string | null;
  /** In yuan. */
  member_price: number;
  member_original_price?: number | null;
  /** Points per month. */
  member_points?: number | null;
  /** The product id in the App Store. */
  ios_product_id?: string | null;
}

/** The effect of buying a membership now. */
export interface MemberRenewalQuote {
  /** "downgrade_queue" and "queued_upgrade" start later, all others immediately. */
  mode: string;
  queue_start_at?: string | null;
  queue_position?: number | null;
  current_expire_at: string;
  new_expire_at: string;
  /** Missing if the payment gives no points. */
  grant_points?: number | null;
  pay_amount?: number | null;
}

/** A period of membership: the current one or one that starts later. */
export interface EntitlementSegment {
  member_type: number;
  tier_name: string;
  /** "active" for the current one. */
  status: string;
  start_at: string;
  end_at: string;
  queue_position?: number | null;
  starts_in_days?: number | null;
}
export interface MemberEntitlementTimeline {
  current: EntitlementSegment | null;
  queue?: EntitlementSegment[] | null;
  queue_total_months: number;
}

const readPackage = record<MemberPackage>(
  {
    id: number,
    member_key: text,
    member_type: number,
    title: text,
    description: text,
    member_price: number,
    member_original_price: number,
    member_points: number,
    ios_product_id: text,
  },
  { required: ['member_key'] },
);
/** Skips packages without a price, except the free one. */
const readPackages = (value: unknown): MemberPackage[] | null =>
  listOf(readPackage)(value)?.filter(
    ({ member_key, member_price }) => member_key === 'free' || typeof member_price === 'number',
  ) ?? null;

const readQuote = record<MemberRenewalQuote>({
  mode: text,
  queue_start_at: text,
  queue_position: number,
  current_expire_at: text,
  new_expire_at: text,
  grant_points: number,
  pay_amount: number,
});

const segment = record<EntitlementSegment>({
  member_type: number,
  tier_name: text,
  status: text,
  start_at: text,
  end_at: text,
  queue_position: number,
  starts_in_days: number,
});
const readTimeline = record<MemberEntitlementTimeline>({
  current: segment,
  queue: listOf(segment),
  queue_total_months: number,
});

/** The membership plans. Includes "free", which cannot be bought but has a description. */
export const getPurchasableVipInfo = async (): Promise<ApiResult<{ items: MemberPackage[] }>> =>
  readList(
    await apiCall<{ data?: { packages?: unknown } }>(
      '/recharge/member/packages/purchasable',
      {},
      { platform: isIOS() ? 'ios' : 'web' },
    ),
    ({ data }) => ({ items: readPackages(data?.packages) }),
  );

export const getMemberEntitlementTimeline = async (): Promise<ApiResult<MemberEntitlementTimeline>> =>
  readBody(await apiCall<{ data?: unknown }>('/recharge/member/entitlements/timeline'), ({ data }) =>
    readTimeline(data),
  );

export const getMemberRenewalQuote = async (member_key: string): Promise<ApiResult<MemberRenewalQuote>> =>
  readBody(
    await apiCall<{ data?: unknown }>('/recharge/member/renewal-quote', {}, { member_key }),
    ({ data }) => readQuote(data),
  );
