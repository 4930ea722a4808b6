import { changesOf } from '@/platform/changes-of';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { isRecord } from '@/platform/is-record';
import { isSame, rebase } from '@/platform/rebase';
import { Toast } from '@/platform/toast';
import type { ApiResult } from '../http';
import { readBefore } from '../http/read-before';
import { withoutSecrets } from '../storage/without-secrets';

/** A form of a stored record. Its values have parts, such as an agent and its schedule; a part is null until it is loaded. */
export interface RecordForm<Values extends object> {
  /** What the form shows. */
  values: Values;
  /** The record as last read or saved. Where `values` differ, they are the user's unsaved edits. */
  saved: Values;
  /** Edits from before a restart, until their part is loaded. */
  restored?: FormEdits<Values> | undefined;
}

/** Unsaved edits as stored on the device: of each part the changed fields and, in `before`, the values that they replaced. */
export type FormEdits<Values extends object> = {
  [Part in keyof Values]?: PartEdits<NonNullable<Values[Part]>> | undefined;
};
/** Earlier versions stored no `before`. */
type PartEdits<Part> = DeepPartial<Part> & { before?: DeepPartial<Part> };

/** Access to a form, open or parked; undefined once it was discarded. */
export interface FormHandle<Values extends object> {
  read: () => RecordForm<Values> | undefined;
  change: (fields: Partial<RecordForm<Values>>) => void;
}

type Parts = Record<string, unknown>;

/** The user's unsaved edits; undefined if there are none. */
export function editsOf<Values extends object>(form: RecordForm<Values>): FormEdits<Values> | undefined {
  const edits: Parts = { ...form.restored };
  for (const [part, now] of Object.entries(form.values) as [string, unknown][]) {
    const before = (form.saved as Parts)[part];
    if (isSame(now, before)) continue;
    const hasFields = isRecord(now) && isRecord(before);
    edits[part] = hasFields ? { ...changesOf(now, before), before: changesOf(before, now) } : now;
  }
  return Object.keys(edits).length ? (edits as FormEdits<Values>) : undefined;
}
export const hasEdits = (form: RecordForm<object> | null): boolean =>
  form !== null && editsOf(form) !== undefined;

/**
 * Applies restored edits to the parts that are loaded now. `saved` gets the values that the edits replaced, so that later changes by
 * other devices are detected.
 */
function applyRestored<Values extends object>(form: RecordForm<Values>, stored: Parts): RecordForm<Values> {
  if (!form.restored) return form;
  const values: Parts = { ...(form.values as Parts) };
  const saved: Parts = { ...(form.saved as Parts) };
  const waiting: Parts = { ...form.restored };
  for (const [part, edits] of Object.entries(waiting)) {
    const newest = stored[part];
    if (newest === null) continue;
    delete waiting[part];
    if (!isRecord(edits) || !isRecord(newest)) {
      values[part] = edits;
      continue;
    }
    const { before = {}, ...changes } = edits;
    saved[part] = deepPatch(newest, before as object);
    values[part] = deepPatch(newest, changes);
  }
  const restored = Object.keys(waiting).length ? (waiting as FormEdits<Values>) : undefined;
  return { values: values as Values, saved: saved as Values, restored };
}

/**
 * Merges the user's edits into the newest record. Where both have changed a field, `form` has the user's value and `theirs` the
 * stored one.
 */
function mergeNewest<Values extends object>(form: RecordForm<Values>, newest: Partial<Values>) {
  const loaded = Object.entries(newest).filter(([, part]) => part !== null);
  const stored: Values = { ...form.saved, ...Object.fromEntries(loaded) };
  const { values, saved, restored } = applyRestored(form, stored as Parts);
  // Where both sides have changed a field, `rebase` keeps its second argument.
  return {
    form: { values: rebase(saved, values, stored), saved: stored, restored },
    theirs: rebase(saved, stored, values),
  };
}

/**
 * Shows the newest record with the user's edits, including restored ones. Where both have changed a field, the user's value stays
 * and a notice offers the stored one.
 * @returns whether there was such a conflict: the user has to look before anything is saved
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
 * Replaces a form's edits by those that another window has stored on the device. Parts with secrets stay as they are, because
 * secrets are not stored there.
 */
export function replaceEdits<Values extends object>(
  { values, saved, ...form }: RecordForm<Values>,
  edits: FormEdits<Values>,
): RecordForm<Values> {
  const own: Parts = editsOf({ values, saved }) ?? {};
  const ownStored: Parts = withoutSecrets(own);
  const hasSecrets = ([part]: [string, unknown]) => !isSame(own[part], ownStored[part]);
  const base: Values = { ...saved, ...Object.fromEntries(Object.entries(values).filter(hasSecrets)) };
  return { ...form, ...mergeNewest({ values: base, saved: base, restored: edits }, base).form, saved };
}

/**
 * Prepares a save: reads the record, which other devices may have changed, and applies the edits of `submitted` to it. The
 * result's `values` are to be saved over its `saved`. Null: the user has to look at the form first.
 */
export async function prepareSave<Values extends object>(
  handle: FormHandle<Values>,
  submitted: RecordForm<Values>,
  read: () => Promise<ApiResult<Values>>,
): Promise<ApiResult<RecordForm<Values>> | null> {
  const newest = await readBefore(read);
  if (newest.error !== undefined) return newest;
  if (showNewest(handle, newest.data)) return null;
  return { ...newest, data: mergeNewest(submitted, newest.data).form };
}

/** What was sent, with the changes of other devices that the form has received since. */
const valuesWhenSent = <Values extends object>(form: RecordForm<Values>, sent: RecordForm<Values>): Values =>
  mergeNewest(sent, form.saved).form.values;
export const isEditedSince = <Values extends object>(
  form: RecordForm<Values>,
  sent: RecordForm<Values>,
): boolean => !isSame(form.values, valuesWhenSent(form, sent));

/** Discards the user's edits, except those in `sent`, which are being saved. */
export function discardEdits<Values extends object>(
  handle: FormHandle<Values>,
  sent: RecordForm<Values> | undefined,
): void {
  const form = handle.read();
  if (!form) return;
  if (sent) handle.change({ values: valuesWhenSent(form, sent) });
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
  const before = valuesWhenSent(form, sent);
  handle.change({
    values: rebase(before, form.values, { ...before, ...saved }),
    saved: { ...form.saved, ...saved },
  });
}
