import { isRecord } from '@/platform/is-record';

/** A draft is written by a model: any value may be missing or of another kind. Paths name it by its keys, joined by dots. */
export type Values = Record<string, unknown>;

export const recordOf = (value: unknown): Values => (isRecord(value) ? value : {});

export const textOf = (value: unknown): string => {
  if (typeof value === 'string') return value.trim();
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : '';
};
export const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.map(textOf).filter(Boolean) : [];

export const readPath = (value: unknown, path: string): unknown =>
  path.split('.').reduce<unknown>((level, key) => recordOf(level)[key], value);

const SEPARATOR = ' · ';
export const joined = (texts: readonly string[]): string => texts.join(SEPARATOR);

export function readText(value: unknown, path: string): string {
  const found = readPath(value, path);
  return Array.isArray(found) ? joined(textsOf(found)) : textOf(found);
}
export const readList = (value: unknown, path: string): string[] => textsOf(readPath(value, path));

/** Also a value that is null has been written. */
export function pathInPatch(patch: unknown, path: string): boolean {
  const keys = path.split('.');
  const last = keys.pop() ?? '';
  let level = patch;
  for (const key of keys) level = isRecord(level) ? level[key] : undefined;
  return isRecord(level) && last in level;
}

/** The same record with one value in it replaced; levels that are missing are made. */
export function setByPath(value: unknown, path: string, next: unknown): Values {
  const [key = '', ...rest] = path.split('.');
  const record = recordOf(value);
  return { ...record, [key]: rest.length ? setByPath(record[key], rest.join('.'), next) : next };
}

export const fieldChanged = (before: readonly string[], after: readonly string[]): boolean =>
  before.length !== after.length || before.some((text, at) => text !== after[at]);
