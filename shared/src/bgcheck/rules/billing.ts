/*
 * Splits a number of companies into free and paid checks, prices the paid ones and words the
 * result for the user. Enterprise users and a missing quota are settled before any calculation,
 * with all numbers at 0. The resulting mode then selects the texts of the confirmation, where only
 * `enterprise` hides the costs. Nothing is stored between the two steps.
 */
import type { BackgroundCheckQuota } from '@/credit/types';

/**
 * Read `mode` before the numbers: `points` is 0 for enterprise users, for an unknown quota and for
 * free checks alike. In the other modes `freeCount` and `paidCount` add up to the rounded number
 * of companies.
 */
export interface BillingEstimate {
  /** Free checks are used first, then points. `unknown` until the quota is loaded. */
  mode: 'enterprise' | 'unknown' | 'free' | 'paid' | 'mixed';
  freeCount: number;
  paidCount: number;
  points: number;
  /** Shown to the user; empty for enterprise users. */
  text: string;
}

/**
 * Negative numbers become 0 and fractions are dropped: -1 gives 0, 2.7 gives 2.
 */
const toWholeNumber = (value: number): number => Math.max(0, Math.floor(value));

/** Estimates the cost of checks for display. The service calculates the actual charge. */
export function estimateBilling(
  companyCount: number,
  quota: BackgroundCheckQuota | null | undefined,
  pricePerCheck?: number | null,
): BillingEstimate {
  const noCosts = { freeCount: 0, paidCount: 0, points: 0 };
  if (quota?.is_enterprise) return { mode: 'enterprise', ...noCosts, text: '' };
  if (!quota) return { mode: 'unknown', ...noCosts, text: '暂时读不到剩余额度，提交后会由服务端再次校验' };

  const count = toWholeNumber(companyCount);
  // `||` instead of `??` lets a given price of 0 fall back to the price of the quota, just as null
  // does.
  const price = toWholeNumber(pricePerCheck || quota.point_price || 0);
  // A negative rest would otherwise raise the paid checks above the count: 3 - (-1) = 4.
  const freeLeft = Math.max(0, quota.free_remaining);
  // With 7 companies, 2 free checks and a price of 10, this gives 2 free and 5 paid checks, so 50
  // points.
  const freeCount = Math.min(count, freeLeft);
  const paidCount = count - freeCount;
  const points = paidCount * price;
  const costs = { freeCount, paidCount, points };
  // Must come before the next case: without companies `paidCount` is 0 too, and the text would
  // announce the use of 0 free checks.
  if (!count) return { mode: 'free', ...costs, text: '本次不消耗额度' };
  if (!paidCount)
    return {
      mode: 'free',
      ...costs,
      text: `本次将消耗 ${freeCount} 次免费背调次数（剩余 ${freeLeft} 次）`,
    };
  // Some checks are paid at this point, so a `freeCount` of 0 means that no free ones were left.
  if (!freeCount)
    return {
      mode: 'paid',
      ...costs,
      text: `免费次数已用完，本次消耗 ${points} 小鱼干（${price} 小鱼干/次）`,
    };
  return {
    mode: 'mixed',
    ...costs,
    text: `先用 ${freeCount} 次免费次数，另需 ${paidCount} 次 × ${price} 小鱼干 = ${points} 小鱼干`,
  };
}

/**
 * Also serves as a key: the confirmation compares its title with this exact text to decide whether
 * enterprise users get their own title.
 */
export const BILLING_CONFIRM_HOME_TITLE = '确认消耗';
const ENTERPRISE_BILLING_CONFIRM_HOME_TITLE = '确认背调名单';
const BILLING_CONFIRM_DESCRIPTION = '本次背调按公司数计费，确认后立即开始。';
const ENTERPRISE_BILLING_CONFIRM_DESCRIPTION = '确认后立即开始背调。';
export const BILLING_CONFIRM_REFUND_HINT = '确认后开始；某家公司未能完成会自动退回该次额度。';
const BILLING_CONFIRM_ACTION = '确认并开始';
const ENTERPRISE_BILLING_CONFIRM_ACTION = '开始背调';

/** The texts of the confirmation; without costs for enterprise users, who are not charged. */
export const resolveBillingConfirmPresentation = (
  title: string,
  mode: BillingEstimate['mode'] | null | undefined,
) =>
  mode === 'enterprise'
    ? {
        title: title === BILLING_CONFIRM_HOME_TITLE ? ENTERPRISE_BILLING_CONFIRM_HOME_TITLE : title,
        description: ENTERPRISE_BILLING_CONFIRM_DESCRIPTION,
        showConsumption: false,
        confirmLabel: ENTERPRISE_BILLING_CONFIRM_ACTION,
      }
    : {
        title,
        description: BILLING_CONFIRM_DESCRIPTION,
        showConsumption: true,
        confirmLabel: BILLING_CONFIRM_ACTION,
      };
