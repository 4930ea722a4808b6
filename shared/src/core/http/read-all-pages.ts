import type { ApiRequest } from './api-call';
import type { ApiResult, FailedResult } from './api-result';
import { readList } from './read-response';

export interface Page<Item> {
  items: readonly Item[] | null | undefined;
  /** Without `total` and `size` there is only this page. */
  total?: number | undefined;
  size?: number | undefined;
}
export interface PagedRead<Item> {
  items: Item[];
  /** The error that ended the reading early: `items` is then incomplete. */
  failure?: FailedResult;
  /** A newer load has started; ignore this result. */
  superseded?: boolean;
}

export interface PagedReadOptions<Item> {
  /** Returns false once a newer load has started. */
  isCurrent?: () => boolean;
  /** Receives all items read so far, after each page. */
  onPage?: (items: Item[]) => void;
  /** Ends the reading early. */
  isEnough?: (items: Item[]) => boolean;
}

const PAGES_AHEAD = 5;
/** The browser sends few requests at a time: what the user waits for goes first. */
const AFTER_OTHERS: ApiRequest = { priority: 'low' };

/** Requests the pages after the current one too, so that several are read at the same time. */
function requestAhead<Result>(requestPage: (page: number, options: ApiRequest) => Promise<Result>) {
  const requested = new Map<number, Promise<Result>>();
  return {
    get(page: number, pageCount: number): Promise<Result> {
      const last = Math.min(pageCount, page + PAGES_AHEAD);
      for (let next = page; next <= last; next += 1)
        if (!requested.has(next)) requested.set(next, requestPage(next, next > 1 ? AFTER_OTHERS : {}));
      const response = requested.get(page)!;
      requested.delete(page);
      return response;
    },
    /** Drops the pages requested ahead, since the list has changed. */
    reset: () => requested.clear(),
  };
}

/**
 * Reads a list page by page. The list may change meanwhile: an item that appears on two pages is returned
 * once. If the list gets shorter, the previous page is read again, because items may have moved up to it.
 */
export async function readAllPages<Item extends { id: number | string }, Body>(
  requestPage: (page: number, options: ApiRequest) => Promise<ApiResult<Body>>,
  find: (body: Body) => Page<Item>,
  { isCurrent = () => true, onPage, isEnough = () => false }: PagedReadOptions<Item> = {},
): Promise<PagedRead<Item>> {
  const itemsById = new Map<Item['id'], Item>();
  const items = () => [...itemsById.values()];
  const pages = requestAhead(requestPage);
  /** Pages from which the reading went back. Only once each: the totals of a service may differ between pages. */
  const wentBackFrom = new Set<number>();
  let page = 1;
  let pageCount = 1;
  let previousTotal = 0;
  while (page <= pageCount) {
    const response = readList(await pages.get(page, pageCount), find);
    if (!isCurrent()) return { items: [], superseded: true };
    if (response.error !== undefined) return { items: items(), failure: response };
    const { items: found, total = previousTotal, size } = response.data;
    const hasShrunk = total < previousTotal;
    previousTotal = total;
    if (hasShrunk && page > 1 && !wentBackFrom.has(page)) {
      wentBackFrom.add(page);
      pages.reset();
      page -= 1;
      continue;
    }
    for (const item of found) if (!itemsById.has(item.id)) itemsById.set(item.id, item);
    if (total && size) pageCount = Math.ceil(total / size);
    onPage?.(items());
    // An empty page is the last one, whatever the total.
    if (!found.length || isEnough(items())) break;
    page += 1;
  }
  return { items: items() };
}

/** Returns the whole list, or the error if a part is missing. */
export const wholeList = <Item>({ items, failure }: PagedRead<Item>): ApiResult<Item[]> =>
  failure ?? { data: items, status: 200 };

/** Merges an incomplete reading into the previous list: new items replace old ones, the rest stays. */
export const mergeBrokenRead = <Item extends { id: number }>(
  items: readonly Item[],
  old: readonly Item[],
): Item[] => {
  const newIds = new Set(items.map((item) => item.id));
  return [...items, ...old.filter((item) => !newIds.has(item.id))];
};
