import type { DraftMerger } from './persist-drafts';

const containsText = (stored: string, own: string): boolean => `\n${stored}\n`.includes(`\n${own}\n`);

/** Merges texts of two windows: one below the other. */
export const textMerger: DraftMerger<string> = {
  contains: containsText,
  replace(stored, lastWritten, current = '') {
    // Another window has added the same text, for example when both restored it.
    if (current && containsText(stored, current) && !containsText(lastWritten ?? '', current)) return stored;
    if (lastWritten && containsText(stored, lastWritten)) {
      const rest = `\n${stored}\n`.replace(`\n${lastWritten}\n`, () => (current ? `\n${current}\n` : '\n'));
      return rest.slice(1, -1) || undefined;
    }
    if (!current || containsText(stored, current)) return stored;
    return current.includes(stored) ? current : `${stored}\n${current}`;
  },
};

type Texts = Readonly<Record<string, string>>;
/** Merges drafts of several texts, field by field. */
export const fieldsMerger: DraftMerger<Texts> = {
  contains: (stored, current) =>
    Object.entries(current).every(([name, text]) => !text || containsText(stored[name] ?? '', text)),
  replace(stored, lastWritten = {}, current = {}) {
    const joined = Object.keys({ ...stored, ...current }).map(
      (name) =>
        [name, textMerger.replace(stored[name] ?? '', lastWritten[name], current[name]) ?? ''] as const,
    );
    return joined.some(([, text]) => text) ? Object.fromEntries(joined) : undefined;
  },
};

type Lists = Readonly<Record<string, readonly unknown[]>>;
const textsOf = (items: readonly unknown[] = []): Set<string> =>
  new Set(items.map((item) => JSON.stringify(item)));
const without = (items: readonly unknown[] = [], others: readonly unknown[] = []): unknown[] => {
  const texts = textsOf(others);
  return items.filter((item) => !texts.has(JSON.stringify(item)));
};

/** Merges lists of two windows: the result has the items of both. */
export const createListMerger = <Entry extends object>(): DraftMerger<Entry> => {
  const merger: DraftMerger<Lists> = {
    contains: (stored, current) =>
      Object.entries(current).every(([name, items]) => !without(items, stored[name]).length),
    replace(stored, lastWritten = {}, current = {}) {
      const joined = [...new Set([...Object.keys(stored), ...Object.keys(current)])].map((name) => {
        const others = without(without(stored[name], lastWritten[name]), current[name]);
        return [name, [...others, ...(current[name] ?? [])]] as const;
      });
      return joined.some(([, items]) => items.length) ? Object.fromEntries(joined) : undefined;
    },
  };
  return merger as unknown as DraftMerger<Entry>;
};
