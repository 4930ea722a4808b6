import { isRecord } from '@/platform/is-record';
import { isSame, rebase } from '@/platform/rebase';
import { deepPatch } from './deep-patch';
import type { DeepPartial } from './record';

/** Whether two form values differ. */
export const isAgentFormDirty = (now: unknown, before: unknown): boolean => !isSame(now, before);

/** Never stored on the device: a webhook address is enough to write to the user's group. */
const isSecret = (field: string): boolean => /_(webhook_url|secret)$/.test(field);

/** Whether this is the switch of a channel whose address is removed: "notify_wecom_enabled" of "notify_wecom_webhook_url". */
const isSwitchOfSecret = (value: object, field: string): boolean =>
  field.endsWith('_enabled') &&
  !!(value as Record<string, unknown>)[field.replace(/enabled$/, 'webhook_url')];

/** Removes secrets at any depth, and turns off channels that lose their address. */
export const withoutSecrets = <Value extends object>(value: Value): Value =>
  Object.fromEntries(
    Object.entries(value)
      .filter(([name]) => !isSecret(name))
      .map(([name, inner]: [string, unknown]) => {
        if (isRecord(inner)) return [name, withoutSecrets(inner)];
        return [name, isSwitchOfSecret(value, name) ? false : inner];
      }),
  ) as Value;

/** The change with which `deepPatch` turns `before` into `now`. Records below `depth` are included as a whole. */
export function changesOf<Value extends object>(
  now: Value,
  before: Value,
  depth = Infinity,
): DeepPartial<Value> {
  const oldFields = before as Record<string, unknown>;
  const changes = Object.entries(now).flatMap(([name, value]: [string, unknown]) => {
    const old = oldFields[name];
    if (!isAgentFormDirty(value, old)) return [];
    return [
      [
        name,
        depth > 1 && isRecord(value) && isRecord(old) ? changesOf(value, old, depth - 1) : value,
      ] as const,
    ];
  });
  return Object.fromEntries(changes) as DeepPartial<Value>;
}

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
