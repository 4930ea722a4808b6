import { startTransition, useEffect, useState } from 'react';
import { runWhenIdle } from '@/platform/run-when-idle';
import type { CompanyListEntry } from './entries';

/** Few enough that a key pressed meanwhile is answered at once. */
const AT_A_TIME = 8;

type Entries = readonly CompanyListEntry[];
interface Drawn {
  entries: Entries;
  upTo: number;
  keys: ReadonlySet<CompanyListEntry['key']>;
}

/** Companies that were drawn stay, and `most` others come at a time. */
function drawMore({ keys }: Pick<Drawn, 'keys'>, entries: Entries, most: number): Drawn {
  let fresh = 0;
  const end = entries.findIndex(({ key }) => !keys.has(key) && ++fresh > most);
  const known = entries.findLastIndex(({ type, key }) => type === 'company' && keys.has(key)) + 1;
  const upTo = end < 0 ? entries.length : Math.max(end, known);
  return { entries, upTo, keys: new Set(entries.slice(0, upTo).map(({ key }) => key)) };
}

const NONE = { keys: new Set<CompanyListEntry['key']>() };

/**
 * How many entries are drawn by now: those in sight at once, the others whenever the page has a moment. All at once
 * would hold it up.
 * @param most as many as there is room for
 * @param top the first one in sight when the list appears
 */
export function useRowsByAndBy(entries: Entries, most: number, top: number): number {
  const [known, setDrawn] = useState(() => drawMore(NONE, entries, top + most));
  const drawn = known.entries === entries ? known : drawMore(known, entries, most);
  if (drawn !== known) setDrawn(drawn);
  useEffect(() => {
    if (drawn.upTo === drawn.entries.length) return undefined;
    return runWhenIdle(() => startTransition(() => setDrawn((now) => drawMore(now, now.entries, AT_A_TIME))));
  }, [drawn]);
  return drawn.upTo;
}
