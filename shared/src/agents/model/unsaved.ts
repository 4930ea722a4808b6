import { isRecord } from '@/platform/is-record';
import type { DeepPartial } from './record';

/** Trims texts, sorts fields and removes undefined ones, so that equal forms serialize equally. */
function normalise(value: unknown): unknown {
  if (typeof value === 'string') return value.trim();
  if (Array.isArray(value)) return value.map(normalise);
  if (!isRecord(value)) return value;
  const fields = Object.keys(value).filter((name) => value[name] !== undefined);
  return Object.fromEntries(fields.toSorted().map((name) => [name, normalise(value[name])]));
}

/** Whether two form values differ. */
export const isAgentFormDirty = (now: unknown, before: unknown): boolean =>
  now !== before && JSON.stringify(normalise(now)) !== JSON.stringify(normalise(before));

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

/** The change with which `deepPatch` turns `before` into `now`. */
export function changesOf<Value extends object>(now: Value, before: Value): DeepPartial<Value> {
  const oldFields = before as Record<string, unknown>;
  const changes = Object.entries(now).flatMap(([name, value]: [string, unknown]) => {
    const old = oldFields[name];
    if (!isAgentFormDirty(value, old)) return [];
    return [[name, isRecord(value) && isRecord(old) ? changesOf(value, old) : value] as const];
  });
  return Object.fromEntries(changes) as DeepPartial<Value>;
}
