import type { BackgroundCheckSheetRow } from '../types';

type Row = BackgroundCheckSheetRow;

/** Whether a row is checked unless somebody decides otherwise. */
export const isSubmittable = ({ valid, duplicate, likely_header }: Row): boolean =>
  valid && !duplicate && !likely_header;

/** The numbers of the first rows that can be submitted, as many as may go at once. */
export const chooseRows = (rows: readonly Row[], limit = Infinity): Set<number> =>
  new Set(
    rows
      .filter(isSubmittable)
      .slice(0, Math.max(0, limit))
      .map((row) => row.row_no),
  );

/**
 * The next rows of a table of which some were handed in. Whatever was passed over by then was left out on purpose, and would be
 * paid for.
 */
export const chooseNextRows = (
  rows: readonly Row[],
  handedIn: readonly number[],
  limit?: number,
): Set<number> => {
  const last = Math.max(0, ...handedIn);
  return chooseRows(
    rows.filter(({ row_no }) => row_no > last),
    limit,
  );
};

/** What the user can correct in a row. */
export type RowChange = Pick<Row, 'company_name' | 'domain' | 'email'>;

/** What the user has corrected, by the numbers of the rows. */
export type RowChanges = Readonly<Record<number, RowChange>>;

export const correctRow = (row: Row, change: RowChange): Row => ({
  ...row,
  ...change,
  valid: change.company_name.trim() !== '',
});

export const EXTRA_LABELS: ReadonlyMap<string, string> = new Map([
  ['country', '国家'],
  ['industry', '行业'],
  ['contact_name', '联系人'],
  ['contact_title', '职位'],
  ['phone', '电话'],
  ['note', '备注'],
]);

/** The further columns of a row on one line. */
export const extraSummary = (extra: Row['extra'] | null): string =>
  Object.entries(extra ?? {})
    .filter(([, value]) => value)
    .map(([key, value]) => `${EXTRA_LABELS.get(key) ?? key}：${value}`)
    .join(' · ');
