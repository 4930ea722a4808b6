import { isRecord } from '@/platform/is-record';

/**
 * Parses a value of the service. A value of the wrong type is converted if its meaning is clear, else it
 * becomes null.
 */
export type Reader<Value> = (value: unknown) => Value | null;
type Fields<Item> = { [Name in keyof Item]-?: Reader<NonNullable<Item[Name]>> };
type Json = Record<string, unknown>;

export const text: Reader<string> = (value) =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : null;
export const flag: Reader<boolean> = (value) => (typeof value === 'boolean' ? value : null);
export const number: Reader<number> = (value) => {
  const converted = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof converted === 'number' && Number.isFinite(converted) ? converted : null;
};
export const idOrText: Reader<number | string> = (value) => (typeof value === 'number' ? value : text(value));
/**
 * A text from a known set, such as a status. Not checked: screens must be able to show unknown ones. As a `Reader<never>` it fits
 * fields of every such type.
 */
export const enumText = text as Reader<never>;
/** A record whose fields are checked where they are used. */
export const anyRecord: Reader<Json> = (value) => (isRecord(value) ? value : null);
export const anything = (value: unknown) => value ?? null;

export const listOf =
  <Item>(read: Reader<Item>): Reader<Item[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((item) => item !== null) : null;

/**
 * Parses the listed fields and keeps all others unchanged. Returns null if a `required` field is missing, so that
 * `listOf` leaves the record out.
 */
export function record<Item extends object>(
  fields: Fields<Item>,
  { required = [] }: { required?: readonly (keyof Item & string)[] } = {},
): Reader<Item> {
  const readers = Object.entries<Reader<unknown>>(fields);
  return (value) => {
    if (!isRecord(value)) return null;
    const item: Json = { ...value };
    for (const [name, read] of readers) if (name in item) item[name] = read(item[name]);
    return required.every((name) => (item[name] ?? null) !== null) ? (item as Item) : null;
  };
}

/** Like `record`, for types without null: fields that are null are removed. */
export function recordWithoutNulls<Item extends object>(
  ...parameters: Parameters<typeof record<Item>>
): Reader<Item> {
  const read = record(...parameters);
  return (value) => {
    const item = read(value);
    return item && (Object.fromEntries(Object.entries(item).filter(([, field]) => field !== null)) as Item);
  };
}

/** Fills in defaults for fields that are missing or could not be parsed. */
export const withDefaults =
  <Item extends object>(read: Reader<Item>, defaults: Partial<Item>): Reader<Item> =>
  (value) => {
    const item = read(value) as Json | null;
    if (!item) return null;
    const missing = Object.entries(defaults).filter(([name]) => (item[name] ?? null) === null);
    return { ...item, ...Object.fromEntries(missing) } as Item;
  };
