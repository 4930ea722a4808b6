import type { DeepPartial } from './deep-patch';
import { isRecord } from './is-record';
import { isSame } from './rebase';

/** The change with which `deepPatch` turns `before` into `now`. Records below `depth` are included as a whole. */
export function changesOf<Value extends object>(
  now: Value,
  before: Value,
  depth = Infinity,
): DeepPartial<Value> {
  const oldFields = before as Record<string, unknown>;
  const changes = Object.entries(now).flatMap(([name, value]: [string, unknown]) => {
    const old = oldFields[name];
    if (isSame(value, old)) return [];
    const isPatch = depth > 1 && isRecord(value) && isRecord(old);
    return [[name, isPatch ? changesOf(value, old, depth - 1) : value] as const];
  });
  return Object.fromEntries(changes) as DeepPartial<Value>;
}
