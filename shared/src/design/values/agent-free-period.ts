const AGENT_FREE_UNTIL = '2026-07-03T23:59:59+08:00';

/** Until then agents may be used without a membership, at no charge. */
export const isAgentRunFreePeriod = (now = Date.now()): boolean => now < Date.parse(AGENT_FREE_UNTIL);
