import { isRecord } from '@/platform/is-record';
import type { DeepPartial } from './record';

/** Texts without the blanks around them, records in one order of fields and without those that are absent. */
function normalise(value: unknown): unknown {
  if (typeof value === 'string') return value.trim();
  if (Array.isArray(value)) return value.map(normalise);
  if (!isRecord(value)) return value;
  const fields = Object.keys(value).filter((name) => value[name] !== undefined);
  return Object.fromEntries(fields.toSorted().map((name) => [name, normalise(value[name])]));
}

/** Whether leaving would lose something. */
export const isAgentFormDirty = (now: unknown, before: unknown): boolean =>
  now !== before && JSON.stringify(normalise(now)) !== JSON.stringify(normalise(before));

/** Kept nowhere on the device: whoever has the address of a group's robot can write to the group. */
const isSecret = (field: string): boolean => /_(webhook_url|secret)$/.test(field);

/** A channel whose address is left out is kept as off: it would look switched on, and be saved as off. */
const losesAddress = (value: object, field: string): boolean =>
  field.endsWith('_enabled') &&
  !!(value as Record<string, unknown>)[field.replace(/enabled$/, 'webhook_url')];

/** What the device may keep of it, at any depth. */
export const withoutSecrets = <Value extends object>(value: Value): Value =>
  Object.fromEntries(
    Object.entries(value)
      .filter(([name]) => !isSecret(name))
      .map(([name, inner]: [string, unknown]) => {
        if (isRecord(inner)) return [name, withoutSecrets(inner)];
        return [name, losesAddress(value, name) ? false : inner];
      }),
  ) as Value;

/** What `deepPatch` has to lay over `before` for `now`. */
export function changesOf<Value extends object>(now: Value, before: Value): DeepPartial<Value> {
  const known = before as Record<string, unknown>;
  const changes = Object.entries(now).flatMap(([name, value]: [string, unknown]) => {
    const old = known[name];
    if (!isAgentFormDirty(value, old)) return [];
    return [[name, isRecord(value) && isRecord(old) ? changesOf(value, old) : value] as const];
  });
  return Object.fromEntries(changes) as DeepPartial<Value>;
}
