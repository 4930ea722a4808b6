import { OUTREACH_EMAIL_TONE_OPTIONS } from '../../model/email-sequence';
import { OUTREACH_CONTACT_REQUIREMENT_OPTIONS } from '../../model/targeting';
import { TARGETING_MODES } from '../parts/TargetingModeSwitch';

type Options = readonly { value: string; label: string }[];

/** Converts between stored values and labels. Unknown ones stay unchanged. */
const createLabelMap = (options: Options) => ({
  toLabel: (value: string): string => options.find((option) => option.value === value)?.label ?? value,
  toValue: (text: string): string =>
    options.find(({ label, value }) => label === text || value === text)?.value ?? text,
});
export const modes = createLabelMap(TARGETING_MODES);
export const tones = createLabelMap(OUTREACH_EMAIL_TONE_OPTIONS);
export const requirements = createLabelMap(OUTREACH_CONTACT_REQUIREMENT_OPTIONS);

export const NO_VALUE = '—';
export const NO_RESTRICTION = '不限';

/** Removes blank entries and the placeholders for an empty list. */
export const normalizeChipList = (value: string | readonly string[]): string[] =>
  (typeof value === 'string' ? [value] : value)
    .map((text) => text.trim())
    .filter((text) => text && text !== NO_VALUE && text !== NO_RESTRICTION);
