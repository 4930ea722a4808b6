import { isAgentRunFreePeriod } from '@/design/values/agent-free-period';

interface Membership {
  hasExpired: boolean;
  isAgentChat: boolean;
  /** Narrow layouts have no room for the offer. */
  isNarrow: boolean;
}

/** Returns whether a message can be sent ("fine"), or what to offer after the membership has expired. */
export function membershipOf({
  hasExpired,
  isAgentChat,
  isNarrow,
}: Membership): 'fine' | 'try-agents' | 'renew' {
  const isFree = isAgentRunFreePeriod();
  if (!hasExpired || (isFree && isAgentChat)) return 'fine';
  return isFree && !isNarrow ? 'try-agents' : 'renew';
}
