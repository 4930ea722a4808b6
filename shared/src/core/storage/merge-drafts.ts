import type { DraftMerger } from './persist-drafts';

const holdsText = (there: string, own: string): boolean => `\n${there}\n`.includes(`\n${own}\n`);

/** Texts that two windows write stand one below the other. */
export const textMerger: DraftMerger<string> = {
  contains: holdsText,
  replace(there, before, now = '') {
    if (before && holdsText(there, before)) {
      const rest = `\n${there}\n`.replace(`\n${before}\n`, () => (now ? `\n${now}\n` : '\n'));
      return rest.slice(1, -1) || undefined;
    }
    if (!now || holdsText(there, now)) return there;
    return now.includes(there) ? now : `${there}\n${now}`;
  },
};

type Texts = Readonly<Record<string, string>>;
/** The same for entries of several texts. */
export const fieldsMerger: DraftMerger<Texts> = {
  contains: (there, own) =>
    Object.entries(own).every(([name, text]) => !text || holdsText(there[name] ?? '', text)),
  replace(there, before = {}, now = {}) {
    const joined = Object.keys({ ...there, ...now }).map(
      (name) => [name, textMerger.replace(there[name] ?? '', before[name], now[name]) ?? ''] as const,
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

/** Lists that two windows fill have the items of both. */
export const createListMerger = <Entry extends object>(): DraftMerger<Entry> => {
  const joining: DraftMerger<Lists> = {
    contains: (there, own) =>
      Object.entries(own).every(([name, items]) => !without(items, there[name]).length),
    replace(there, before = {}, now = {}) {
      const joined = [...new Set([...Object.keys(there), ...Object.keys(now)])].map((name) => {
        const others = without(without(there[name], before[name]), now[name]);
        return [name, [...others, ...(now[name] ?? [])]] as const;
      });
      return joined.some(([, items]) => items.length) ? Object.fromEntries(joined) : undefined;
    },
  };
  return joining as unknown as DraftMerger<Entry>;
};
