export const TOO_FEW_POINTS = 40_001;
export const MEMBERSHIP_ENDED = 40_002;

/** Messages for these error codes, for responses without a readable reason. */
export const REFUSAL_NOTICES: ReadonlyMap<number | undefined, string> = new Map([
  [TOO_FEW_POINTS, '小鱼干不足，请充值'],
  [MEMBERSHIP_ENDED, '会员已过期，请开通会员后继续使用'],
]);
