import { isRecord } from '@/platform/is-record';

/**
 * Helpers for untyped drafts: a language model writes them, so any value may be missing or have another type. Paths
 * are keys joined by dots.
 */
export type UntypedRecord = Record<string, unknown>;

export const toRecord = (value: unknown): UntypedRecord => (isRecord(value) ? value : {});

/** Trims texts and formats finite numbers; other values become an empty text. */
export const toText = (value: unknown): string => {
  if (typeof value === 'string') return value.trim();
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : '';
};
export const toTextList = (value: unknown): string[] =>
  Array.isArray(value) ? value.map(toText).filter(Boolean) : [];

export const readPath = (value: unknown, path: string): unknown =>
  path.split('.').reduce<unknown>((level, key) => toRecord(level)[key], value);

const SEPARATOR = ' · ';
export const joinTexts = (texts: readonly string[]): string => texts.join(SEPARATOR);

export function readText(value: unknown, path: string): string {
  const content = readPath(value, path);
  return Array.isArray(content) ? joinTexts(toTextList(content)) : toText(content);
}
export const readList = (value: unknown, path: string): string[] => toTextList(readPath(value, path));

/** True also if the value is null. */
export function pathInPatch(patch: unknown, path: string): boolean {
  const keys = path.split('.');
  const last = keys.pop() ?? '';
  let level = patch;
  for (const key of keys) level = isRecord(level) ? level[key] : undefined;
  return isRecord(level) && last in level;
}

/** Returns a copy with one value replaced; creates missing levels. */
export function setByPath(value: unknown, path: string, next: unknown): UntypedRecord {
  const [key = '', ...rest] = path.split('.');
  const record = toRecord(value);
  return { ...record, [key]: rest.length ? setByPath(record[key], rest.join('.'), next) : next };
}

export const fieldChanged = (before: readonly string[], after: readonly string[]): boolean =>
  before.length !== after.length || before.some((text, index) => text !== after[index]);
