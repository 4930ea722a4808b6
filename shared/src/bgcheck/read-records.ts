import {
  enumText,
  flag,
  idOrText,
  listOf,
  number,
  record,
  text,
  withDefaults,
} from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import { textOrEmpty } from '@/platform/read-value';
import type {
  BackgroundCheckQueue,
  BackgroundCheckRecord,
  BackgroundCheckSheetRow,
  BackgroundCheckSheetUpload,
  BackgroundCheckTask,
  BackgroundCheckUploadSummary,
} from './types';

/** Parses the records of checked, running and queued companies; invalid ones are skipped. */
export const readRecords = listOf(
  withDefaults(
    record<BackgroundCheckRecord>(
      {
        record_id: idOrText,
        origin: text,
        task_id: number,
        seq: number,
        task_status: enumText,
        status: text,
        source: enumText,
        company_name: text,
        domain: text,
        report_key: text,
        chat_id: number,
        prospect_company_basic_id: number,
        started_at: text,
        created_at: text,
      },
      { required: ['record_id'] },
    ),
    { company_name: '', status: '' },
  ),
);

/** Parses the list of uploaded tables that have rows left to submit. */
export const readUploadSummaries = listOf(
  withDefaults(
    record<BackgroundCheckUploadSummary>(
      { upload_id: text, file_name: text, remaining_count: number, expires_at: text },
      { required: ['upload_id', 'remaining_count'] },
    ),
    { file_name: '未命名文件', expires_at: '' },
  ),
);

const readRows = listOf(
  withDefaults(
    record<BackgroundCheckSheetRow>(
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
            ? Object.fromEntries(Object.entries(value).map(([name, cell]) => [name, textOrEmpty(cell)]))
            : null,
      },
      { required: ['row_no'] },
    ),
    { company_name: '' },
  ),
);
/** Parses an uploaded table with its rows. Cells may be numbers, even company names such as 1688. */
export const readUpload = (response: BackgroundCheckSheetUpload): BackgroundCheckSheetUpload | null => {
  const rows = readRows(response.rows);
  const total = number((response.stats as typeof response.stats | null | undefined)?.total);
  return (
    rows && {
      ...response,
      rows,
      submitted_row_nos: listOf(number)(response.submitted_row_nos) ?? [],
      warnings: listOf(text)(response.warnings) ?? [],
      stats: { total: total ?? rows.length },
    }
  );
};

/** Parses a task. Companies read from a business card may have no name. */
export const readTask = withDefaults(
  record<BackgroundCheckTask>(
    {
      task: record<BackgroundCheckTask['task']>(
        { id: number, status: enumText, chat_id: number, error_code: text },
        { required: ['id'] },
      ),
      items: listOf(
        withDefaults(
          record<BackgroundCheckTask['items'][number]>({
            company_name: text,
            domain: text,
            email: text,
            seq: number,
            status: text,
          }),
          { company_name: '' },
        ),
      ),
    },
    { required: ['task'] },
  ),
  { items: [] },
);

const queuedTask = record<BackgroundCheckQueue['tasks'][number]>(
  { task_id: number, status: enumText, queue_position: number, companies_ahead: number },
  { required: ['task_id'] },
);
/**
 * Parses the queue. Returns null if one of its limits is missing: the queue then counts as unavailable, which does not
 * block new checks.
 */
export const readQueue = withDefaults(
  record<BackgroundCheckQueue>(
    {
      queue_limit: number,
      used_companies: number,
      remaining_companies: number,
      task_company_limit: number,
      active_task_count: number,
      tasks: listOf(queuedTask),
    },
    { required: ['queue_limit', 'used_companies', 'remaining_companies', 'task_company_limit'] },
  ),
  { active_task_count: 0, tasks: [] },
);
