/** Sections of the form; used to scroll to an invalid field. */
export type OutreachSectionKey = 'channels' | 'prospects' | 'targeting' | 'content' | 'schedule';

export const EMAIL_STEP_FIELD_PREFIX = 'email.email_designer.steps.';

/**
 * Paths of the form's fields in their order on the screen; the prefix stands for all mails of the sequence. Paths omit
 * `prompt_slots`; "notification." marks fields of the schedule settings, which are stored outside the form.
 */
const FIELDS: readonly (readonly [path: string, section: OutreachSectionKey | null])[] = [
  ['name', null],
  ['schedule.channels', 'channels'],
  ['schedule.linkedin_account_id', 'channels'],
  ['schedule.email_account_id', 'channels'],
  ['prospect.sea_group_ids', 'prospects'],
  ['schedule.pool_capacity', 'targeting'],
  ['prospect.target_profile_description', 'targeting'],
  [EMAIL_STEP_FIELD_PREFIX, 'content'],
  ['email.signature', 'content'],
  ['schedule.workdays', 'schedule'],
  ['schedule.work_hours', 'schedule'],
  ['notification.notify_email', 'schedule'],
  ['notification.notify_wecom_webhook_url', 'schedule'],
];

interface OutreachFieldError {
  field: string;
  message: string;
}
export interface OutreachFormValidation {
  valid: boolean;
  /** Messages by field path. */
  fieldErrors: Record<string, string>;
  warnings: { seaGroupEmpty: boolean };
}

/** A field's place on the screen. Unknown fields come last. */
function placeOf(path: string): number {
  const place = FIELDS.findIndex(
    ([field]) => field === path || (field === EMAIL_STEP_FIELD_PREFIX && path.startsWith(field)),
  );
  return place < 0 ? FIELDS.length : place;
}
/** Compares two fields by place, and mails by their number in the path. */
const comparePlaces = (one: string, other: string): number =>
  placeOf(one) - placeOf(other) || one.localeCompare(other, 'en', { numeric: true });

/** The invalid field that comes first on the screen. */
export function resolveOutreachFirstFieldError({
  fieldErrors,
}: Pick<OutreachFormValidation, 'fieldErrors'>): OutreachFieldError | null {
  const errors = Object.entries(fieldErrors).filter(([, message]) => message);
  const [first] = errors.toSorted(([a], [b]) => comparePlaces(a, b));
  return first ? { field: first[0], message: first[1] } : null;
}

export function resolveOutreachFieldSectionKey(path: string): OutreachSectionKey | null {
  const entry = FIELDS[placeOf(path)];
  if (entry) return entry[1];
  return /^(notification|schedule)\./.test(path) ? 'schedule' : null;
}
