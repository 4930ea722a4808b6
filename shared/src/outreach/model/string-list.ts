import { textOf } from '@/platform/text-of';

/** What a list of texts says: trimmed, without blanks, each once, in its order. */
export const normalizeStringList = (value: unknown): string[] =>
  Array.isArray(value) ? [...new Set(value.map((item) => textOf(item).trim()).filter(Boolean))] : [];
