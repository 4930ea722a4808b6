import { isSame, rebase } from '@/platform/rebase';
import { Toast } from '@/platform/toast';
import type { ApiResult } from '../http';
import { readBeforeAction } from '../http/read-before-action';
import { withoutSecrets } from '../storage/without-secrets';
import { applyEdits, editsBetween, type FormEdits } from './form-edits';

/**
 * A form of a record, which other devices may change meanwhile. Its values have parts, such as an agent and its schedule; a
 * part is null until it is loaded.
 */
export interface RecordForm<Values extends object> {
  /** What the form shows. */
  values: Values;
  /** The record as last read or saved, or a new one's initial values. Where `values` differ, they are the user's unsaved edits. */
  saved: Values;
  /** Edits to apply once their part is loaded, such as those from before a restart. */
  restored?: FormEdits<Values> | undefined;
}

/** Access to a form, open or parked; undefined once it was discarded. */
export interface FormHandle<Values extends object> {
  read: () => RecordForm<Values> | undefined;
  change: (fields: Partial<RecordForm<Values>>) => void;
}

type Parts = Record<string, unknown>;

/** The user's unsaved edits; undefined if there are none. */
export function editsOf<Values extends object>(form: RecordForm<Values>): FormEdits<Values> | undefined {
  const edits = { ...form.restored, ...editsBetween(form.saved, form.values) };
  return Object.keys(edits).length ? edits : undefined;
}
export const hasEdits = (form: RecordForm<object> | null): boolean =>
  form !== null && editsOf(form) !== undefined;

/**
 * The user's edits, as the change from `before` to `now`. Restored ones are included once their part is loaded in `record`; the
 * others stay in `restored`.
 */
function collectEdits<Values extends object>(form: RecordForm<Values>, record: Parts) {
  const before = { ...form.saved } as Parts;
  const now = { ...form.values } as Parts;
  const waiting: Parts = { ...form.restored };
  for (const [part, edits] of Object.entries(waiting)) {
    if (record[part] === null) continue;
    const applied = applyEdits(record[part], edits);
    before[part] = applied.before;
    now[part] = applied.now;
    delete waiting[part];
  }
  const restored = Object.keys(waiting).length ? (waiting as FormEdits<Values>) : undefined;
  return { before: before as Values, now: now as Values, restored };
}

/**
 * Applies the user's edits to the newest record. Where another device has changed the same field, `form` has the user's value and
 * `theirs` the other one; elsewhere both are the same.
 */
function mergeNewest<Values extends object>(form: RecordForm<Values>, newest: Partial<Values>) {
  const loaded = Object.entries(newest).filter(([, part]) => part !== null);
  const record: Values = { ...form.saved, ...Object.fromEntries(loaded) };
  const { before, now, restored } = collectEdits(form, record as Parts);
  return {
    form: { values: rebase(before, now, record), saved: record, restored },
    // Where both sides have changed a field, `rebase` keeps its second argument.
    theirs: rebase(before, record, now),
  };
}

/**
 * Shows the newest record with the user's edits. Where another device has changed the same field, the user's value stays and a
 * notice offers the other one.
 * @returns whether there is such a field: the user has to look before anything is saved
 */
export function showNewest<Values extends object>(
  handle: FormHandle<Values>,
  newest: Partial<Values>,
): boolean {
  const current = handle.read();
  if (!current) return false;
  const { form, theirs } = mergeNewest(current, newest);
  handle.change(form);
  if (isSame(form.values, theirs)) return false;
  const onPress = () => {
    const latest = handle.read();
    // Other fields keep what was typed since.
    if (latest) handle.change({ values: rebase(form.values, theirs, latest.values) });
  };
  Toast.show({
    type: 'warning',
    text1: '有内容刚在别处改过，这里还是你的修改，请看过后再保存',
    visibilityTime: 9000,
    props: { action: { label: '换成最新的', onPress } },
  });
  return true;
}

/**
 * Replaces a form's edits by those that another window has stored on the device. Parts with edited secrets keep their edits too,
 * because secrets are not stored there.
 */
export function replaceEdits<Values extends object>(
  { values, saved }: RecordForm<Values>,
  edits: FormEdits<Values>,
): RecordForm<Values> {
  const edited: Parts = editsBetween(saved, values);
  const storable: Parts = withoutSecrets(edited);
  const partsWithEditedSecrets = Object.entries(values).filter(
    ([part]) => !isSame(edited[part], storable[part]),
  );
  /** The form without the edits to be replaced. */
  const kept: Values = { ...saved, ...Object.fromEntries(partsWithEditedSecrets) };
  // `mergeNewest` applies `restored` edits to the `saved` record. Here `kept` stands in for that record.
  const { form } = mergeNewest({ values: kept, saved: kept, restored: edits }, {});
  return { values: form.values, saved, restored: form.restored };
}

/**
 * Prepares a save: reads the record, which other devices may have changed, and applies the edits of `submitted` to it. The
 * result's `values` are to be saved over its `saved`. Null: the user has to look at the form first.
 * @param read reads the record, or only the parts to be saved
 */
export async function prepareSave<Values extends object>(
  handle: FormHandle<Values>,
  submitted: RecordForm<Values>,
  read: () => Promise<ApiResult<Partial<Values>>>,
): Promise<ApiResult<RecordForm<Values>> | null> {
  const newest = await readBeforeAction(read);
  if (newest.error !== undefined) return newest;
  if (showNewest(handle, newest.data)) return null;
  return { ...newest, data: mergeNewest(submitted, newest.data).form };
}

/** The edits of `sent` on top of the record as it is now: what the form would show if the user had edited nothing since. */
const withoutLaterEdits = <Values extends object>(
  form: RecordForm<Values>,
  sent: RecordForm<Values>,
): Values => mergeNewest(sent, form.saved).form.values;

/** Whether the user has edited the form after `sent` was submitted. */
export const isEditedSince = <Values extends object>(
  form: RecordForm<Values>,
  sent: RecordForm<Values>,
): boolean => !isSame(form.values, withoutLaterEdits(form, sent));

/** Discards the user's edits, except those in `sent`, which are being saved. */
export function discardEdits<Values extends object>(
  handle: FormHandle<Values>,
  sent: RecordForm<Values> | undefined,
): void {
  const form = handle.read();
  if (!form) return;
  if (sent) handle.change({ values: withoutLaterEdits(form, sent) });
  else handle.change({ values: form.saved, restored: undefined });
}

/**
 * Shows the parts that were saved. What the user has edited since the save began stays unsaved.
 * @param sent the result of `prepareSave`, or a new record's form
 */
export function showSaved<Values extends object>(
  handle: FormHandle<Values>,
  sent: RecordForm<Values>,
  saved: Partial<Values>,
): void {
  const form = handle.read();
  if (!form) return;
  const withoutLater = withoutLaterEdits(form, sent);
  handle.change({
    // The later edits, on top of what was saved.
    values: rebase(withoutLater, form.values, { ...withoutLater, ...saved }),
    saved: { ...form.saved, ...saved },
  });
}
