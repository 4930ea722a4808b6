import { text } from '@/core/http/read-record';

/** What a list of texts says: trimmed, without blanks, each once, in its order. */
export const normalizeStringList = (value: unknown): string[] =>
  Array.isArray(value) ? [...new Set(value.map((item) => text(item)?.trim() ?? '').filter(Boolean))] : [];
