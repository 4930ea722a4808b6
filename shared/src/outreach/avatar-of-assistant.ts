import { isOutreachAvatarId, OUTREACH_AVATAR_IDS } from '@/design/values/agent-avatar';

/** The character of an assistant: its own, else always the same one for its number. */
export function resolveOutreachAvatarId(agent: {
  id: number | null;
  avatar_url?: string | null | undefined;
}): string {
  const own = agent.avatar_url?.trim() ?? '';
  if (isOutreachAvatarId(own)) return own;
  const place = Math.abs(Math.trunc(agent.id ?? 0)) % OUTREACH_AVATAR_IDS.length;
  return OUTREACH_AVATAR_IDS[place] ?? '';
}
