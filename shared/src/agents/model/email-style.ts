import { isBlank } from './blank';
import { AGENT_EMAIL_LENGTH_OPTIONS, AGENT_EMAIL_LENGTH_VALUES, type AgentEmailLength } from './options';
import type { AgentPromptSlots } from './record';

export const isValidAgentEmailLength = (value: unknown): value is AgentEmailLength =>
  AGENT_EMAIL_LENGTH_VALUES.includes(value as AgentEmailLength);

/** Reads the mail length. Older records contain its label or a number of words. */
export function normalizeAgentEmailLength(value: unknown): AgentEmailLength | undefined {
  if (isValidAgentEmailLength(value)) return value;
  if (typeof value === 'number' && value > 0)
    return value <= 100 ? 'short' : value <= 180 ? 'medium' : 'long';
  return AGENT_EMAIL_LENGTH_OPTIONS.find(({ label }) => label === value)?.value;
}

/** Older agents have no switch; they write mails if any of the style fields is filled. */
export function isEmailStyleEnabled({ email_style: style }: AgentPromptSlots): boolean {
  if (!style) return false;
  return (
    style.enabled ??
    (!isBlank(style.outreach_target) ||
      !isBlank(style.tone_notes) ||
      normalizeAgentEmailLength(style.max_words) !== undefined)
  );
}
