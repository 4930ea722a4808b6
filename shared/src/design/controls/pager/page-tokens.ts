type PageToken = number | 'ellipsis';

/** Up to this number of pages, all are shown. */
const MAX_WITHOUT_GAPS = 7;
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index);

/** The entries of a pager: the first page, the last page, the pages around the current one, and gaps. */
export function buildPageTokens(page: number, totalPages: number): PageToken[] {
  if (totalPages <= MAX_WITHOUT_GAPS) return range(1, totalPages);
  const from = Math.min(Math.max(page - 2, 1), totalPages - 4);
  const to = from + 4;
  return [
    ...(from > 1 ? [1] : []),
    ...(from > 2 ? (['ellipsis'] as const) : []),
    ...range(from, to),
    ...(to < totalPages - 1 ? (['ellipsis'] as const) : []),
    ...(to < totalPages ? [totalPages] : []),
  ];
}

/** Parses a typed page number and limits it to existing pages; null if it is not a number. */
export function parsePageNumber(text: string, totalPages: number): number | null {
  const page = Number.parseInt(text, 10);
  return Number.isNaN(page) ? null : Math.min(Math.max(page, 1), totalPages);
}
