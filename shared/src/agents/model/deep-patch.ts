import { isRecord } from '@/platform/is-record';
import type { DeepPartial } from './record';

/**
 * Applies a partial change: records merge, lists are replaced, null is set, undefined is ignored. The service applies saved
 * changes in the same way.
 */
export function deepPatch<Value extends object>(value: Value, patch: DeepPartial<NoInfer<Value>>): Value {
  const patched = { ...value } as Record<string, unknown>;
  for (const [name, change] of Object.entries(patch)) {
    const current = patched[name];
    if (change !== undefined)
      patched[name] = isRecord(change) ? deepPatch(isRecord(current) ? current : {}, change) : change;
  }
  return patched as Value;
}
