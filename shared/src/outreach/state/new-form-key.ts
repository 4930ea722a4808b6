let last = 0;
/** Identifies an opening of the form. A discarded form gets a new key too, so that a save still running no longer changes it. */
export const newFormKey = (): number => (last += 1);
