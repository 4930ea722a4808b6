import { isOutreachAvatarId, OUTREACH_AVATAR_IDS } from '@/design/values/agent-avatar';

/** The same id always gets the same avatar. */
function outreachAvatarIdForAgentId(id: number | null): string {
  const index = Math.abs(Math.trunc(id ?? 0)) % OUTREACH_AVATAR_IDS.length;
  return OUTREACH_AVATAR_IDS[index] ?? '';
}

/** The assistant's chosen avatar, else one derived from its id. */
export function resolveOutreachAvatarId(agent: {
  id: number | null;
  avatar_url?: string | null | undefined;
}): string {
  const own = agent.avatar_url?.trim() ?? '';
  return isOutreachAvatarId(own) ? own : outreachAvatarIdForAgentId(agent.id);
}
