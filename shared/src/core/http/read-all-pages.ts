import type { ApiResult } from './api-result';

export interface Page<Item> {
  items: Item[];
  total?: number | undefined;
  size?: number | undefined;
}
export interface PagedRead<Item> {
  items: Item[];
  /** The answer that ended the reading before the last page. */
  failure?: ApiResult;
  /** A newer load has taken over: this one's result is worth nothing. */
  superseded?: boolean;
}

/**
 * Reads a list page by page. It may change meanwhile, so that an entry comes on two pages; it is taken once.
 */
export async function readAllPages<Item extends { id: number }, Body>(
  ask: (page: number) => Promise<ApiResult<Body>>,
  read: (body: Body) => Page<Item> | undefined,
  { isCurrent = () => true, onPage }: { isCurrent?: () => boolean; onPage?: (items: Item[]) => void } = {},
): Promise<PagedRead<Item>> {
  const gathered = new Map<number, Item>();
  const items = () => [...gathered.values()];
  for (let page = 1, count = 1; page <= count; page += 1) {
    const answer = await ask(page);
    if (!isCurrent()) return { items: [], superseded: true };
    const body = answer.status === 200 && answer.data ? read(answer.data) : undefined;
    if (!body) return { items: items(), failure: answer };
    for (const item of body.items) gathered.set(item.id, gathered.get(item.id) ?? item);
    if (body.total && body.size) count = Math.ceil(body.total / body.size);
    onPage?.(items());
  }
  return { items: items() };
}

/** After a reading that broke off: what came is newer, the rest of the old list stays. */
export const mergeBrokenRead = <Item extends { id: number }>(
  gathered: readonly Item[],
  old: readonly Item[],
): Item[] => {
  const known = new Set(gathered.map((item) => item.id));
  return [...gathered, ...old.filter((item) => !known.has(item.id))];
};
