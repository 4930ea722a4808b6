import { isRecord } from '@/platform/is-record';
import type { DeepPartial } from './record';

/**
 * Lays a change over a configuration: records merge, lists are replaced whole, null counts, what is missing stays.
 * The service reads a saved change in the same way.
 */
export function deepPatch<Value extends object>(value: Value, patch: DeepPartial<NoInfer<Value>>): Value {
  const patched = { ...value } as Record<string, unknown>;
  for (const [name, wanted] of Object.entries(patch)) {
    const known = patched[name];
    if (wanted !== undefined)
      patched[name] = isRecord(wanted) ? deepPatch(isRecord(known) ? known : {}, wanted) : wanted;
  }
  return patched as Value;
}
