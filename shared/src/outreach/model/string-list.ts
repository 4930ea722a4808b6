import { textOf } from '@/platform/text-of';

/** Trims the items and removes empty and duplicate ones. */
export const normalizeStringList = (value: unknown): string[] =>
  Array.isArray(value) ? [...new Set(value.map((item) => textOf(item).trim()).filter(Boolean))] : [];
