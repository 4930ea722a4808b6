import type { BackgroundCheckSheetRow, BackgroundCheckSheetUpload } from '../types';

type Row = BackgroundCheckSheetRow;

/** Whether a row counts as "可提交" and is selected by default. The user can select duplicates and likely headings one by one. */
export const isSubmittable = ({ valid, duplicate, likely_header }: Row): boolean =>
  valid && !duplicate && !likely_header;

export const countSubmittable = (rows: readonly Row[]): number => rows.filter(isSubmittable).length;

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

export const correctRow = (row: Row, change: RowChange): Row => ({
  ...row,
  ...change,
  valid: change.company_name.trim() !== '',
});

/** The user's changes to an uploaded table. Stored on the device, so fields keep their names. */
export interface SheetEdits {
  /** Corrected rows by row number. */
  rows?: Readonly<Record<number, RowChange>>;
  /** The numbers of the rows selected for the next batch; absent until the user has changed the selection. */
  chosen?: readonly number[];
  /** The numbers of the removed rows. */
  removed?: readonly number[];
}

/** An uploaded table as the user has edited it. */
export interface Sheet {
  upload: BackgroundCheckSheetUpload;
  /** The rows that were neither submitted nor removed. */
  rows: readonly Row[];
  /** The numbers of the selected rows. */
  selected: ReadonlySet<number>;
}

/** Opens a table with the user's earlier edits. `limit`: how many rows are selected if the user has not chosen any. */
export function openSheet(
  upload: BackgroundCheckSheetUpload,
  { rows: corrected = {}, chosen, removed = [] }: SheetEdits,
  limit: number,
): Sheet {
  const { submitted_row_nos: submitted } = upload;
  const rows = upload.rows
    .filter(({ row_no: row }) => !submitted.includes(row) && !removed.includes(row))
    .map((row) => {
      const change = corrected[row.row_no];
      return change ? correctRow(row, change) : row;
    });
  const stillChosen = rows.map(({ row_no: row }) => row).filter((row) => chosen?.includes(row));
  // An empty selection is kept too, unless it is empty because all of its rows were submitted elsewhere.
  const hasSelection = stillChosen.length > 0 || chosen?.length === 0;
  return {
    upload,
    rows,
    selected: hasSelection ? new Set(stillChosen) : chooseNextRows(rows, submitted, limit),
  };
}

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
