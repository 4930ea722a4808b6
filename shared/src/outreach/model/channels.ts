import type { StoredOutreachPromptSlots } from './form';

export const OUTREACH_CHANNEL_OPTIONS: readonly { value: string; label: string; enabled: boolean }[] = [
  { value: 'email', label: '邮件触达', enabled: true },
  { value: 'linkedin', label: 'LinkedIn', enabled: false },
  { value: 'whatsapp', label: 'WhatsApp', enabled: false },
  { value: 'facebook', label: 'Facebook', enabled: false },
  { value: 'instagram', label: 'Instagram', enabled: false },
];
export const resolveChannelLabel = (channel: string): string =>
  OUTREACH_CHANNEL_OPTIONS.find(({ value }) => value === channel)?.label ?? '';
const RELEASED_OUTREACH_CHANNELS: readonly string[] = OUTREACH_CHANNEL_OPTIONS.filter(
  ({ enabled }) => enabled,
).map(({ value }) => value);

/**
 * Keeps the released channels; selects all of them if none remains. An empty list was the user's choice and stays. Without a list
 * the accounts decide.
 */
export function normalizeOutreachChannels(
  stored: readonly string[] | null | undefined,
  { schedule }: StoredOutreachPromptSlots,
): string[] {
  if (stored && !stored.length) return [];
  const selected = stored ?? [
    schedule?.email_account_id ? 'email' : '',
    schedule?.linkedin_account_id ? 'linkedin' : '',
  ];
  const released = RELEASED_OUTREACH_CHANNELS.filter((channel) => selected.includes(channel));
  return released.length ? released : [...RELEASED_OUTREACH_CHANNELS];
}
