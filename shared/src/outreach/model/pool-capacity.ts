import type { StoredOutreachPromptSlots } from './form';

/** How many companies an assistant reaches at the same time. */
export const OUTREACH_POOL_CAPACITY_MAX = 200;
const DEFAULT_CAPACITY = 50;

const within = (value: number) => Math.min(Math.max(Math.round(value), 1), OUTREACH_POOL_CAPACITY_MAX);

export function clampOutreachPoolCapacity(value: unknown, fallback = DEFAULT_CAPACITY): number {
  const number = Number(value ?? 0);
  return within(Number.isFinite(number) && number > 0 ? number : fallback);
}
/** The capacity in force, also while the field is empty. */
export const resolveOutreachPoolCapacity = (slots: StoredOutreachPromptSlots): number =>
  clampOutreachPoolCapacity(slots.schedule?.pool_capacity);
/** What the field shows: nothing once the user has emptied it. */
export const readOutreachPoolCapacityInput = (slots: StoredOutreachPromptSlots): number | null =>
  slots.schedule?.pool_capacity === null ? null : resolveOutreachPoolCapacity(slots);
