/** What may open automatically, one at a time, by priority. */
const AUTO_POPUP_PRIORITY = [
  'phone_bind',
  'org_invite',
  'member_gift',
  'system_notice',
  /** A dialog that the address requests. */
  'url_deeplink',
  /** The guided tours. */
  'walkit',
] as const;
export type AutoPopupSlot = (typeof AUTO_POPUP_PRIORITY)[number];
/** How many components want to open each dialog now. */
export type AutoPopupCounts = Record<AutoPopupSlot, number>;

export const createAutoPopupEligibilityCounts = (): AutoPopupCounts =>
  Object.fromEntries(AUTO_POPUP_PRIORITY.map((slot) => [slot, 0])) as AutoPopupCounts;

const pickActiveAutoPopup = (counts: AutoPopupCounts): AutoPopupSlot | null =>
  AUTO_POPUP_PRIORITY.find((slot) => counts[slot] > 0) ?? null;

/**
 * Returns the dialog that may be open. The active one stays while a component wants it, even if one with a higher
 * priority is wanted too.
 */
export const resolveAutoPopupClaim = (
  active: AutoPopupSlot | null,
  counts: AutoPopupCounts,
): AutoPopupSlot | null => (active && counts[active] > 0 ? active : pickActiveAutoPopup(counts));
