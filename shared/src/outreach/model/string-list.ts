import { textOrEmpty } from '@/platform/read-value';

/** Trims the items and removes empty and duplicate ones. */
export const normalizeStringList = (value: unknown): string[] =>
  Array.isArray(value) ? [...new Set(value.map((item) => textOrEmpty(item).trim()).filter(Boolean))] : [];
