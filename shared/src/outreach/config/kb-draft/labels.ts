import { OUTREACH_EMAIL_TONE_OPTIONS } from '../../model/email-sequence';
import { OUTREACH_CONTACT_REQUIREMENT_OPTIONS } from '../../model/targeting';
import { TARGETING_MODES } from '../parts/TargetingModeSwitch';

type Options = readonly { value: string; label: string }[];

/** What the preview shows for a stored value, and back. What is in no list stays as it is. */
const words = (options: Options) => ({
  show: (value: string): string => options.find((option) => option.value === value)?.label ?? value,
  store: (text: string): string =>
    options.find(({ label, value }) => label === text || value === text)?.value ?? text,
});
export const modes = words(TARGETING_MODES);
export const tones = words(OUTREACH_EMAIL_TONE_OPTIONS);
export const requirements = words(OUTREACH_CONTACT_REQUIREMENT_OPTIONS);

export const NO_VALUE = '—';
export const NO_RESTRICTION = '不限';

/** The entries of a list without what only stands for an empty one. */
export const normalizeChipList = (value: string | readonly string[]): string[] =>
  (typeof value === 'string' ? [value] : value)
    .map((text) => text.trim())
    .filter((text) => text && text !== NO_VALUE && text !== NO_RESTRICTION);
