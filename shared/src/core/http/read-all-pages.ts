import type { ApiResult, FailedResult } from './api-result';
import { readList } from './read-response';

export interface Page<Item> {
  items: readonly Item[] | null | undefined;
  total?: number | undefined;
  size?: number | undefined;
}
export interface PagedRead<Item> {
  items: Item[];
  /** The answer that ended the reading before the last page: `items` is then only a part, and may be empty. */
  failure?: FailedResult;
  /** A newer load has taken over: this one's result is worth nothing. */
  superseded?: boolean;
}

export interface PagedReading<Item> {
  /** False once a newer load has taken over. */
  isCurrent?: () => boolean;
  /** All that has come so far, after each page. */
  onPage?: (items: Item[]) => void;
}

/**
 * Reads a list page by page. It may change meanwhile: an entry that comes on two pages is taken once, and where
 * something has gone, what moved up to the page before is fetched from there.
 */
export async function readAllPages<Item extends { id: number | string }, Body>(
  ask: (page: number) => Promise<ApiResult<Body>>,
  find: (body: Body) => Page<Item>,
  { isCurrent = () => true, onPage }: PagedReading<Item> = {},
): Promise<PagedRead<Item>> {
  const gathered = new Map<Item['id'], Item>();
  const items = () => [...gathered.values()];
  const wentBackFrom = new Set<number>();
  for (let page = 1, count = 1, before = 0; page <= count; page += 1) {
    const answer = readList(await ask(page), find);
    if (!isCurrent()) return { items: [], superseded: true };
    if (answer.error !== undefined) return { items: items(), failure: answer };
    const { items: found, total = before, size } = answer.data;
    const hasShrunk = total < before && !wentBackFrom.has(page);
    before = total;
    if (hasShrunk && page > 1) {
      // Once from each page: a service that counts later ones otherwise would be asked for ever.
      wentBackFrom.add(page);
      page -= 2;
      continue;
    }
    for (const item of found) gathered.set(item.id, gathered.get(item.id) ?? item);
    if (total && size) count = Math.ceil(total / size);
    onPage?.(items());
    // The last one, whatever the service counts.
    if (!found.length) break;
  }
  return { items: items() };
}

/** For whoever wants all or nothing. */
export const wholeList = <Item>({ items, failure }: PagedRead<Item>): ApiResult<Item[]> =>
  failure ?? { data: items, status: 200 };

/** After a reading that broke off: what came is newer, the rest of the old list stays. */
export const mergeBrokenRead = <Item extends { id: number }>(
  gathered: readonly Item[],
  old: readonly Item[],
): Item[] => {
  const known = new Set(gathered.map((item) => item.id));
  return [...gathered, ...old.filter((item) => !known.has(item.id))];
};
