import { isRecord } from './is-record';

export type DeepPartial<T> = T extends readonly unknown[]
  ? T
  : T extends object
    ? { [Key in keyof T]?: DeepPartial<T[Key]> }
    : T;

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
