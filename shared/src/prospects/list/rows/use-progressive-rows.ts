import { startTransition, useEffect, useState } from 'react';
import { runWhenIdle } from '@/platform/run-when-idle';
import type { CompanyListEntry } from './entries';

/** Small enough to respond to key presses in between. */
const BATCH_SIZE = 8;

type Entries = readonly CompanyListEntry[];
interface Rendered {
  entries: Entries;
  upTo: number;
  keys: ReadonlySet<CompanyListEntry['key']>;
}

/** Extends the rendered part by at most `most` new entries; rendered companies stay. */
function renderMore({ keys }: Pick<Rendered, 'keys'>, entries: Entries, most: number): Rendered {
  let fresh = 0;
  const end = entries.findIndex(({ key }) => !keys.has(key) && ++fresh > most);
  const known = entries.findLastIndex(({ type, key }) => type === 'company' && keys.has(key)) + 1;
  const upTo = end < 0 ? entries.length : Math.max(end, known);
  return { entries, upTo, keys: new Set(entries.slice(0, upTo).map(({ key }) => key)) };
}

const NONE = { keys: new Set<CompanyListEntry['key']>() };

/**
 * Returns how many entries to render: the visible ones immediately, the rest in idle time, because rendering all at
 * once would block the page.
 * @param most the number of rows that fit
 * @param top index of the first visible entry when the list appears
 */
export function useProgressiveRows(entries: Entries, most: number, top: number): number {
  const [known, setRendered] = useState(() => renderMore(NONE, entries, top + most));
  const rendered = known.entries === entries ? known : renderMore(known, entries, most);
  if (rendered !== known) setRendered(rendered);
  useEffect(() => {
    if (rendered.upTo === rendered.entries.length) return undefined;
    return runWhenIdle(() =>
      startTransition(() => setRendered((now) => renderMore(now, now.entries, BATCH_SIZE))),
    );
  }, [rendered]);
  return rendered.upTo;
}
