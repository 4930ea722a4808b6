import type { StoredOutreachPromptSlots } from './form';

/** The capacity is the number of companies that an assistant contacts at the same time. */
export const OUTREACH_POOL_CAPACITY_MAX = 200;
export const OUTREACH_POOL_CAPACITY_MIN = 1;
const DEFAULT_CAPACITY = 50;

const clamp = (value: number) =>
  Math.min(Math.max(Math.round(value), OUTREACH_POOL_CAPACITY_MIN), OUTREACH_POOL_CAPACITY_MAX);

export function clampOutreachPoolCapacity(value: unknown, fallback = DEFAULT_CAPACITY): number {
  const number = Number(value ?? 0);
  return clamp(Number.isFinite(number) && number > 0 ? number : fallback);
}
/** The effective capacity; the default while the field is empty. */
export const resolveOutreachPoolCapacity = (slots: StoredOutreachPromptSlots): number =>
  clampOutreachPoolCapacity(slots.schedule?.pool_capacity);
/** The value of the input field; null after the user has cleared it. */
export const readOutreachPoolCapacityInput = (slots: StoredOutreachPromptSlots): number | null =>
  slots.schedule?.pool_capacity === null ? null : resolveOutreachPoolCapacity(slots);
