import { apiCall, readBody, readList, type ApiResult } from '@/core/http';
import { listOf, number, record, text } from '@/core/http/read-record';
import { isIOS } from '@/platform/platform';

export interface MemberPackage {
  id: number;
  /** Tier and period: "basic_monthly_discount". */
  member_key: string;
  member_type: number;
  title?: string | null;
  /** Lines; `description.ts` reads them. */
  description?: string | null;
  member_price: number;
  member_original_price?: number | null;
  /** A month. */
  member_points?: number | null;
  /** Its name in the phone's store. */
  ios_product_id?: string | null;
}

/** What buying a membership would do now. */
export interface MemberRenewalQuote {
  /** "downgrade_queue" and "queued_upgrade" begin later, everything else at once. */
  mode: string;
  queue_start_at?: string | null;
  queue_position?: number | null;
  current_expire_at: string;
  new_expire_at: string;
  /** Nothing where none are given with the payment. */
  grant_points?: number | null;
  pay_amount?: number | null;
}

export interface EntitlementSegment {
  member_type: number;
  tier_name: string;
  /** "active" for the running one. */
  status: string;
  start_at: string;
  end_at: string;
  queue_position: number;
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
  'member_key',
);
/** Nobody can be told what a package without a price costs. */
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

/** "free" is among them: it cannot be bought, but says what it offers. */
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
