import { isBlank } from './blank';
import { AGENT_EMAIL_LENGTH_OPTIONS, AGENT_EMAIL_LENGTH_VALUES, type AgentEmailLength } from './options';
import type { AgentPromptSlots } from './record';

export const isValidAgentEmailLength = (value: unknown): value is AgentEmailLength =>
  AGENT_EMAIL_LENGTH_VALUES.includes(value as AgentEmailLength);

/** The length of mails, also from older records, which hold its label or a number of words. */
export function normalizeAgentEmailLength(value: unknown): AgentEmailLength | undefined {
  if (isValidAgentEmailLength(value)) return value;
  if (typeof value === 'number' && value > 0)
    return value <= 100 ? 'short' : value <= 180 ? 'medium' : 'long';
  return AGENT_EMAIL_LENGTH_OPTIONS.find(({ label }) => label === value)?.value;
}

/** Agents from before there was a switch write mails when they were told how. */
export function isEmailStyleEnabled({ email_style: style }: AgentPromptSlots): boolean {
  if (!style) return false;
  return (
    style.enabled ??
    (!isBlank(style.outreach_target) ||
      !isBlank(style.tone_notes) ||
      normalizeAgentEmailLength(style.max_words) !== undefined)
  );
}
