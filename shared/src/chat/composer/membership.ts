import { isAgentRunFreePeriod } from '@/design/values/agent-free-period';

interface Membership {
  hasExpired: boolean;
  isAgentChat: boolean;
  /** A narrow layout has no room for the offer. */
  isNarrow: boolean;
}

/** What an ended membership means for a message: nothing, an offer to try the agents, or the way to renew it. */
export function membershipOf({
  hasExpired,
  isAgentChat,
  isNarrow,
}: Membership): 'fine' | 'try-agents' | 'renew' {
  const isFree = isAgentRunFreePeriod();
  if (!hasExpired || (isFree && isAgentChat)) return 'fine';
  return isFree && !isNarrow ? 'try-agents' : 'renew';
}
