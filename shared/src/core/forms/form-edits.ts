import { changesOf } from '@/platform/changes-of';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { isRecord } from '@/platform/is-record';
import { isSame } from '@/platform/rebase';

/**
 * Unsaved edits as stored on the device. Each edited part has its changed fields and, in `before`, the values that they replaced;
 * a part without fields has its new value: `{ agent: { name: 'new', before: { name: 'old' } }, days: [1, 5] }`.
 */
export type FormEdits<Values extends object> = {
  [Part in keyof Values]?: PartEdits<NonNullable<Values[Part]>> | undefined;
};
type PartEdits<Part> = DeepPartial<Part> & {
  /** Missing in edits stored by older versions, and in those that a dialog opens with. */
  before?: DeepPartial<Part>;
};

/** The edits that turn `saved` into `values`. */
export function editsBetween<Values extends object>(saved: Values, values: Values): FormEdits<Values> {
  const parts = Object.entries(values).flatMap(([name, now]: [string, unknown]) => {
    const before = (saved as Record<string, unknown>)[name];
    if (isSame(now, before)) return [];
    const hasFields = isRecord(now) && isRecord(before);
    return [[name, hasFields ? { ...changesOf(now, before), before: changesOf(before, now) } : now]];
  });
  return Object.fromEntries(parts) as FormEdits<Values>;
}

/**
 * Applies stored edits to the newest version of their part. Returns the part as it was before the edits, and as it is with them.
 * Example: the user has changed a field from 1 to 2, and another device has changed it to 3. Then `newest` has 3, `before` 1, `now` 2.
 */
export function applyEdits(newest: unknown, edits: unknown): { before: unknown; now: unknown } {
  if (!isRecord(newest) || !isRecord(edits)) return { before: newest, now: edits };
  const { before: replaced = {}, ...changed } = edits;
  return { before: deepPatch(newest, replaced as object), now: deepPatch(newest, changed) };
}
