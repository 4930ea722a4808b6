/** Sections of the form; used to scroll to an invalid field. */
export type OutreachSectionKey = 'channels' | 'prospects' | 'targeting' | 'content' | 'schedule';

/**
 * Paths of the form's fields in their order on the screen. Paths omit `prompt_slots`; "notification." marks fields of
 * the schedule settings, which are stored outside the form.
 */
const FIELDS: readonly (readonly [path: string, section: OutreachSectionKey | null])[] = [
  ['name', null],
  ['schedule.channels', 'channels'],
  ['schedule.linkedin_account_id', 'channels'],
  ['schedule.email_account_id', 'channels'],
  ['prospect.sea_group_ids', 'prospects'],
  ['schedule.pool_capacity', 'targeting'],
  ['prospect.target_profile_description', 'targeting'],
  ['email.email_designer.steps.0.content_points', 'content'],
  ['email.signature', 'content'],
  ['schedule.workdays', 'schedule'],
  ['schedule.work_hours', 'schedule'],
  ['notification.notify_email', 'schedule'],
  ['notification.notify_wecom_webhook_url', 'schedule'],
];
export const EMAIL_STEP_FIELD_PREFIX = 'email.email_designer.steps.';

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

/** A field's place in the order on the screen. The mails of the sequence differ only by a fraction. */
function placeOf(path: string): number {
  const step = /^email\.email_designer\.steps\.(\d+)(\.|$)/.exec(path)?.[1];
  const place = FIELDS.findIndex(([field]) =>
    step ? field.startsWith(EMAIL_STEP_FIELD_PREFIX) : field === path,
  );
  if (place < 0) return FIELDS.length;
  return step ? place + Number(step) / 1000 : place;
}

/** The invalid field that comes first on the screen. */
export function resolveOutreachFirstFieldError({
  fieldErrors,
}: Pick<OutreachFormValidation, 'fieldErrors'>): OutreachFieldError | null {
  const errors = Object.entries(fieldErrors).filter(([, message]) => message);
  const [first] = errors.toSorted(([a], [b]) => placeOf(a) - placeOf(b));
  return first ? { field: first[0], message: first[1] } : null;
}

export function resolveOutreachFieldSectionKey(path: string): OutreachSectionKey | null {
  const entry = FIELDS.find(([field]) => field === path);
  if (entry) return entry[1];
  if (path.startsWith(EMAIL_STEP_FIELD_PREFIX)) return 'content';
  return /^(notification|schedule)\./.test(path) ? 'schedule' : null;
}
