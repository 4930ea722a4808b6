export type PaidTier = 'basic' | 'standard' | 'premium';

/** The client's own texts for the plans. All other data comes with the packages. */
export const PAID_PLANS = [
  {
    tier: 'basic',
    rank: 1,
    motto: '小团队起步，低成本试水',
    coins: 2,
    /** The plan whose features are included. */
    includes: null,
  },
  { tier: 'standard', rank: 2, motto: '深度背调公司、基础客户开发', coins: 3, includes: '基础版会员' },
  { tier: 'premium', rank: 3, motto: '深度客户开发、精细化客户管理', coins: 3, includes: '标准版会员' },
] as const;
