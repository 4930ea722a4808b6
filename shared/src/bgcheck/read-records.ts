import { flag, idOrText, listOf, number, record, text, type Reader } from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import type {
  BackgroundCheckQueue,
  BackgroundCheckRecord,
  BackgroundCheckSheetRow,
  BackgroundCheckSheetUpload,
} from './types';

/** One of some words. Others may come; screens have a way to show those. */
const word = text as Reader<never>;

/** Checked companies: an odd one costs the list its own row at most. */
export const readRecords = listOf((value): BackgroundCheckRecord | null => {
  const found = checked(value);
  return found && { ...found, company_name: found.company_name ?? '', status: found.status ?? '' };
});
const checked = record<BackgroundCheckRecord>(
  {
    record_id: idOrText,
    origin: text,
    task_id: number,
    seq: number,
    task_status: word,
    status: text,
    source: word,
    company_name: text,
    domain: text,
    report_key: text,
    chat_id: number,
    prospect_company_basic_id: number,
    started_at: text,
    created_at: text,
  },
  'record_id',
);

const row = record<BackgroundCheckSheetRow>(
  {
    row_no: number,
    company_name: text,
    domain: text,
    email: text,
    raw_row: text,
    valid: flag,
    duplicate: flag,
    likely_header: flag,
    extra: (value) =>
      isRecord(value)
        ? Object.fromEntries(Object.entries(value).map(([name, cell]) => [name, text(cell) ?? '']))
        : null,
  },
  'row_no',
);
/** Cells of a table are numbers, too: there is a company called 1688. */
export const readSheet = (sheet: BackgroundCheckSheetUpload): BackgroundCheckSheetUpload | null => {
  const rows = listOf(row)(sheet.rows);
  return (
    rows && {
      ...sheet,
      rows: rows.map((found) => ({ ...found, company_name: found.company_name ?? '' })),
      warnings: listOf(text)(sheet.warnings) ?? [],
    }
  );
};

const queuedTask = record<BackgroundCheckQueue['tasks'][number]>(
  { task_id: number, status: word, queue_position: number, companies_ahead: number },
  'task_id',
);
const queue = record<BackgroundCheckQueue>(
  {
    queue_limit: number,
    used_companies: number,
    remaining_companies: number,
    task_company_limit: number,
    active_task_count: (value) => number(value) ?? 0,
    tasks: (value) => listOf(queuedTask)(value) ?? [],
  },
  'queue_limit',
  'used_companies',
  'remaining_companies',
  'task_company_limit',
);
/** How much room is left is either known, or nobody is kept from checking. */
export const readQueue = (value: unknown): BackgroundCheckQueue | null => {
  const found = queue(value);
  return found && { ...found, active_task_count: found.active_task_count ?? 0, tasks: found.tasks ?? [] };
};
