import { isRecord } from '@/platform/is-record';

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
