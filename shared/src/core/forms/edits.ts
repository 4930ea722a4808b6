import { changesOf } from '@/platform/changes-of';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { rebase } from '@/platform/rebase';

/**
 * A user's edits to a form: the changed fields and, in `before`, the values that they replaced. Stored on the device; earlier
 * versions stored no `before`.
 */
export type Edits<Values> = DeepPartial<Values> & { before?: DeepPartial<Values> };

/** Returns undefined if nothing differs. */
export function editsOf<Values extends object>(now: Values, saved: Values): Edits<Values> | undefined {
  const changes = changesOf(now, saved);
  return Object.keys(changes).length ? Object.assign(changes, { before: changesOf(saved, now) }) : undefined;
}
/** Applies edits to the newest values. Where both have changed a field, the user's value stays, or with `prefersNewest` the other. */
export function applyEdits<Values extends object>(
  newest: Values,
  edits?: Edits<Values>,
  prefersNewest = false,
): Values {
  if (!edits) return newest;
  const { before = {}, ...changes }: { before?: object } = edits;
  const patched = (part: object): Values => deepPatch<object>(newest, part) as Values;
  const [old, now] = [patched(before), patched(changes)];
  return prefersNewest ? rebase(old, newest, now) : rebase(old, now, newest);
}
