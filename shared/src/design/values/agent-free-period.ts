const AGENT_FREE_UNTIL = '2026-07-03T23:59:59+08:00';

/** Whether agents are still free of charge and need no membership. */
export const isAgentRunFreePeriod = (now = Date.now()): boolean => now < Date.parse(AGENT_FREE_UNTIL);
