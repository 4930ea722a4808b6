import { isRecord } from '@/platform/is-record';

/** Readers for what the service sends: a value of the wrong type becomes what it plainly means, or null. */
export type Reader<Value> = (value: unknown) => Value | null;
type Fields<Item> = { [Name in keyof Item]-?: Reader<NonNullable<Item[Name]>> };
type Json = Record<string, unknown>;

export const text: Reader<string> = (value) =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : null;
export const flag: Reader<boolean> = (value) => (typeof value === 'boolean' ? value : null);
export const number: Reader<number> = (value) => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof read === 'number' && Number.isFinite(read) ? read : null;
};
export const idOrText: Reader<number | string> = (value) => (typeof value === 'number' ? value : text(value));
/** One of some words. Others may come; screens have a way to show those. */
export const word = text as Reader<never>;
/** What stands in it is judged where it is used. */
export const anyRecord: Reader<Json> = (value) => (isRecord(value) ? value : null);
export const anything = (value: unknown) => value ?? null;

export const listOf =
  <Item>(read: Reader<Item>): Reader<Item[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((item) => item !== null) : null;

/** Reads the fields that are there; others are kept as they came. Without one that is `needed` there is no record. */
export function record<Item extends object>(
  fields: Fields<Item>,
  ...needed: (keyof Item & string)[]
): Reader<Item> {
  const readers = Object.entries<Reader<unknown>>(fields);
  return (value) => {
    if (!isRecord(value)) return null;
    const item: Json = { ...value };
    for (const [name, read] of readers) if (name in item) item[name] = read(item[name]);
    return needed.every((name) => (item[name] ?? null) !== null) ? (item as Item) : null;
  };
}

/** For records that know no null: what is null counts as not sent, and whoever reads it falls back on a value of his own. */
export function recordWithoutNulls<Item extends object>(
  ...how: Parameters<typeof record<Item>>
): Reader<Item> {
  const read = record(...how);
  return (value) => {
    const item = read(value);
    return item && (Object.fromEntries(Object.entries(item).filter(([, field]) => field !== null)) as Item);
  };
}

/** For fields that are always there: what was not sent, or could not be read, has the value named here. */
export const withDefaults =
  <Item extends object>(read: Reader<Item>, defaults: Partial<Item>): Reader<Item> =>
  (value) => {
    const item = read(value) as Json | null;
    if (!item) return null;
    const missing = Object.entries(defaults).filter(([name]) => (item[name] ?? null) === null);
    return { ...item, ...Object.fromEntries(missing) } as Item;
  };
