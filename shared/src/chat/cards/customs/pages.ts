export const PAGE_SIZE = 5;

export const countCustomsPages = (total: number): number => Math.max(1, Math.ceil(total / PAGE_SIZE));

export const getPageRows = <Row>(rows: readonly Row[], page: number): Row[] =>
  rows.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE);

export const getPageRangeText = (total: number, page: number): string =>
  total ? `${(page - 1) * PAGE_SIZE + 1}-${Math.min(page * PAGE_SIZE, total)} / ${total}` : '0-0 / 0';
