export type PageToken = number | 'ellipsis';

const ALL_SHOWN_UP_TO = 7;

const upTo = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at);

/** The numbers of a pager: the first, the last, those around the current one, and the gaps between. */
export function buildPageTokens(page: number, totalPages: number): PageToken[] {
  if (totalPages <= ALL_SHOWN_UP_TO) return upTo(1, totalPages);
  const from = Math.min(Math.max(page - 2, 1), totalPages - 4);
  const to = from + 4;
  return [
    ...(from > 1 ? [1] : []),
    ...(from > 2 ? (['ellipsis'] as const) : []),
    ...upTo(from, to),
    ...(to < totalPages - 1 ? (['ellipsis'] as const) : []),
    ...(to < totalPages ? [totalPages] : []),
  ];
}

/** The page that a typed text asks for, at most the last one; null when it names none. */
export function typedPage(text: string, totalPages: number): number | null {
  const page = Number.parseInt(text, 10);
  return Number.isNaN(page) ? null : Math.min(Math.max(page, 1), totalPages);
}
