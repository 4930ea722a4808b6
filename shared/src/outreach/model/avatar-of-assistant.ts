import { isOutreachAvatarId, OUTREACH_AVATAR_IDS } from '@/design/values/agent-avatar';

/** Always the same character for a number. */
function outreachAvatarIdForAgentId(id: number | null): string {
  const place = Math.abs(Math.trunc(id ?? 0)) % OUTREACH_AVATAR_IDS.length;
  return OUTREACH_AVATAR_IDS[place] ?? '';
}

/** The character of an assistant: its own, else the one for its number. */
export function resolveOutreachAvatarId(agent: {
  id: number | null;
  avatar_url?: string | null | undefined;
}): string {
  const own = agent.avatar_url?.trim() ?? '';
  return isOutreachAvatarId(own) ? own : outreachAvatarIdForAgentId(agent.id);
}
