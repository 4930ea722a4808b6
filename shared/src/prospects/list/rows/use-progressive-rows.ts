import { startTransition, useEffect, useState } from 'react';
import { runWhenIdle } from '@/platform/run-when-idle';
import type { CompanyListEntry } from './entries';

/** Small enough to respond to key presses in between. */
const BATCH_SIZE = 8;

type Entries = readonly CompanyListEntry[];
interface Rendered {
  entries: Entries;
  count: number;
  keys: ReadonlySet<CompanyListEntry['key']>;
}

/** Extends the rendered part by at most `limit` new entries; rendered companies stay. */
function renderMore({ keys }: Pick<Rendered, 'keys'>, entries: Entries, limit: number): Rendered {
  const newIndexes = entries.flatMap(({ key }, index) => (keys.has(key) ? [] : index));
  const end = newIndexes[limit] ?? entries.length;
  const renderedEnd = entries.findLastIndex(({ type, key }) => type === 'company' && keys.has(key)) + 1;
  const count = Math.max(end, renderedEnd);
  return { entries, count, keys: new Set(entries.slice(0, count).map(({ key }) => key)) };
}

const NONE = { keys: new Set<CompanyListEntry['key']>() };

/**
 * Returns how many entries to render: the visible ones immediately, the rest in idle time, because rendering all at
 * once would block the page.
 * @param visibleCount the number of rows that fit
 * @param firstVisible index of the first visible entry when the list appears
 */
export function useProgressiveRows(entries: Entries, visibleCount: number, firstVisible: number): number {
  const [stored, setRendered] = useState(() => renderMore(NONE, entries, firstVisible + visibleCount));
  const rendered = stored.entries === entries ? stored : renderMore(stored, entries, visibleCount);
  if (rendered !== stored) setRendered(rendered);
  useEffect(() => {
    if (rendered.count === rendered.entries.length) return undefined;
    return runWhenIdle(() =>
      startTransition(() => setRendered((current) => renderMore(current, current.entries, BATCH_SIZE))),
    );
  }, [rendered]);
  return rendered.count;
}
