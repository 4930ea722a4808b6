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
const OUTREACH_FIELD_VISUAL_ORDER: readonly string[] = FIELDS.map(([path]) => path);
export const EMAIL_STEP_FIELD_PREFIX = 'email.email_designer.steps.';
const EMAIL_STEP_ORDER_SLOT = OUTREACH_FIELD_VISUAL_ORDER.findIndex((path) =>
  path.startsWith(EMAIL_STEP_FIELD_PREFIX),
);
/** Distance between two fields' weights; leaves room for the mails of the sequence. */
const FIELD_ORDER_WEIGHT = 1000;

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

function outreachFieldOrderWeight(path: string): number {
  const step = path.startsWith(EMAIL_STEP_FIELD_PREFIX)
    ? /^\d+(?=\.|$)/.exec(path.slice(EMAIL_STEP_FIELD_PREFIX.length))
    : null;
  if (step) return EMAIL_STEP_ORDER_SLOT * FIELD_ORDER_WEIGHT + Number(step[0]);
  const slot = OUTREACH_FIELD_VISUAL_ORDER.indexOf(path);
  return slot < 0 ? Number.MAX_SAFE_INTEGER : slot * FIELD_ORDER_WEIGHT;
}

/** The invalid field that comes first on the screen. */
export function resolveOutreachFirstFieldError({
  fieldErrors,
}: Pick<OutreachFormValidation, 'fieldErrors'>): OutreachFieldError | null {
  const errors = Object.entries(fieldErrors).filter(([, message]) => message);
  const [first] = errors.toSorted(([a], [b]) => outreachFieldOrderWeight(a) - outreachFieldOrderWeight(b));
  return first ? { field: first[0], message: first[1] } : null;
}

export function resolveOutreachFieldSectionKey(path: string): OutreachSectionKey | null {
  const entry = FIELDS.find(([field]) => field === path);
  if (entry) return entry[1];
  if (path.startsWith(EMAIL_STEP_FIELD_PREFIX)) return 'content';
  return /^(notification|schedule)\./.test(path) ? 'schedule' : null;
}
