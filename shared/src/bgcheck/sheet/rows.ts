import type { BackgroundCheckSheetRow } from '../types';

type Row = BackgroundCheckSheetRow;

/** Whether a row is selected by default. The user can still select duplicates and likely headings one by one. */
export const isSubmittable = ({ valid, duplicate, likely_header }: Row): boolean =>
  valid && !duplicate && !likely_header;

/** The numbers of the first submittable rows, up to the limit. */
export const chooseRows = (rows: readonly Row[], limit = Infinity): Set<number> =>
  new Set(
    rows
      .filter(isSubmittable)
      .slice(0, Math.max(0, limit))
      .map((row) => row.row_no),
  );

/**
 * Selects the next batch of a partly submitted table. Skips rows before the last submitted one: the user has deselected them,
 * and they would be charged.
 */
export const chooseNextRows = (
  rows: readonly Row[],
  submitted: readonly number[],
  limit?: number,
): Set<number> => {
  const last = Math.max(0, ...submitted);
  return chooseRows(
    rows.filter(({ row_no }) => row_no > last),
    limit,
  );
};

/** The editable fields of a row. */
export type RowChange = Pick<Row, 'company_name' | 'domain' | 'email'>;

/** Edited rows by row number. */
export type RowChanges = Readonly<Record<number, RowChange>>;

export const correctRow = (row: Row, change: RowChange): Row => ({
  ...row,
  ...change,
  valid: change.company_name.trim() !== '',
});

const EXTRA_LABELS: ReadonlyMap<string, string> = new Map([
  ['country', '国家'],
  ['industry', '行业'],
  ['contact_name', '联系人'],
  ['contact_title', '职位'],
  ['phone', '电话'],
  ['note', '备注'],
]);

/** The additional columns of a row as one line. */
export const extraSummary = (extra: Row['extra'] | null): string =>
  Object.entries(extra ?? {})
    .filter(([, value]) => value)
    .map(([key, value]) => `${EXTRA_LABELS.get(key) ?? key}：${value}`)
    .join(' · ');
