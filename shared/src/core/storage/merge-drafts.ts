import type { DraftMerger } from './persist-drafts';

const containsText = (stored: string, own: string): boolean => `\n${stored}\n`.includes(`\n${own}\n`);

/** Merges texts of two windows: one below the other. */
export const textMerger: DraftMerger<string> = {
  contains: containsText,
  replace(stored, before, own = '') {
    // Another window has added the same text, for example when both restored it.
    if (own && containsText(stored, own) && !containsText(before ?? '', own)) return stored;
    if (before && containsText(stored, before)) {
      const rest = `\n${stored}\n`.replace(`\n${before}\n`, () => (own ? `\n${own}\n` : '\n'));
      return rest.slice(1, -1) || undefined;
    }
    if (!own || containsText(stored, own)) return stored;
    return own.includes(stored) ? own : `${stored}\n${own}`;
  },
};

type Texts = Readonly<Record<string, string>>;
/** Merges drafts of several texts, field by field. */
export const fieldsMerger: DraftMerger<Texts> = {
  contains: (stored, own) =>
    Object.entries(own).every(([name, text]) => !text || containsText(stored[name] ?? '', text)),
  replace(stored, before = {}, own = {}) {
    const joined = Object.keys({ ...stored, ...own }).map(
      (name) => [name, textMerger.replace(stored[name] ?? '', before[name], own[name]) ?? ''] as const,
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
    contains: (stored, own) =>
      Object.entries(own).every(([name, items]) => !without(items, stored[name]).length),
    replace(stored, before = {}, own = {}) {
      const joined = [...new Set([...Object.keys(stored), ...Object.keys(own)])].map((name) => {
        const others = without(without(stored[name], before[name]), own[name]);
        return [name, [...others, ...(own[name] ?? [])]] as const;
      });
      return joined.some(([, items]) => items.length) ? Object.fromEntries(joined) : undefined;
    },
  };
  return merger as unknown as DraftMerger<Entry>;
};
