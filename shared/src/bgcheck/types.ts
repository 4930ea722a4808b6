/** The name of a record whose cards are still being read, or could not be read. */
export const CARD_RECOGNITION_PLACEHOLDER_NAME = '（名片识别中）';

/** Where the companies of a check come from: typed text ("info"), business cards, a table, or the user's prospects. */
export type CheckSource = 'info' | 'card' | 'sheet' | 'prospect';

export type CheckTaskStatus =
  | 'recognizing'
  | 'awaiting_confirm'
  | 'pending'
  | 'running'
  | 'succeeded'
  | 'partial'
  | 'failed'
  | 'canceled';

/** A company to check. */
export interface BackgroundCheckCompanyInput {
  company_name: string;
  domain?: string;
  email?: string;
  /** The row number in the uploaded table. */
  source_row?: number;
  extra?: Record<string, string>;
  raw_row?: string;
  prospect_company_basic_id?: number;
  match_level?: string | null;
}

/** An uploaded image. */
export interface BackgroundCheckCardFile {
  key: string;
  mime_type: string;
  origin_file_name?: string;
}

export interface NewBackgroundCheckTask {
  /** The service creates only one task per token. */
  client_token: string;
  source: CheckSource;
  confirmed: true;
  companies?: BackgroundCheckCompanyInput[];
  upload_id?: string;
  extra_note?: string;
  card_files?: BackgroundCheckCardFile[];
}

export interface BackgroundCheckTask {
  task: {
    id: number;
    status: CheckTaskStatus;
    /** The chat of the task. */
    chat_id?: number | null;
    error_code?: string;
  };
  items: {
    company_name: string;
    domain?: string | null;
    email?: string | null;
    seq?: number;
    status?: string;
  }[];
}

/** A company that was checked, is being checked or is queued. */
export interface BackgroundCheckRecord {
  record_id: string | number;
  /** "task" if it belongs to a task; only those can be cancelled or retried. */
  origin: string;
  task_id?: number | null;
  /** The position in the task. */
  seq?: number;
  task_status?: CheckTaskStatus | null;
  /** "pending", "running", "succeeded", "failed", "canceled", "skipped" or a future value. */
  status: string;
  /** "file" is a report that was written in a chat. */
  source: CheckSource | 'file';
  company_name: string;
  domain?: string | null;
  report_key?: string | null;
  chat_id?: number | null;
  prospect_company_basic_id?: number | null;
  started_at?: string | null;
  created_at: string;
}

/** The user's queue of waiting and running checks. */
export interface BackgroundCheckQueue {
  queue_limit: number;
  used_companies: number;
  remaining_companies: number;
  task_company_limit: number;
  active_task_count: number;
  tasks: {
    task_id: number;
    status: 'pending' | 'running';
    /** 1 for the first waiting task. */
    queue_position: number;
    companies_ahead: number;
  }[];
}

export interface BackgroundCheckSheetRow {
  row_no: number;
  company_name: string;
  domain: string | null;
  email: string | null;
  raw_row: string;
  /** The row has a company name. */
  valid: boolean;
  duplicate: boolean;
  likely_header: boolean;
  extra?: Record<string, string>;
}

/** A table uploaded within the last 24 hours. */
export interface BackgroundCheckUploadSummary {
  upload_id: string;
  file_name: string;
  remaining_count: number;
  expires_at: string;
}

export interface BackgroundCheckSheetUpload extends BackgroundCheckUploadSummary {
  sheet_name?: string;
  rows: BackgroundCheckSheetRow[];
  warnings: string[];
  stats: { total: number };
  /** The maximum number of rows per submission. */
  submit_limit?: number;
  submitted_row_nos: number[];
}

/** The page, search and filter for listing records. */
export interface BackgroundCheckRecordQuery {
  page: number;
  page_size: number;
  keyword?: string | undefined;
  source?: string | undefined;
  status?: string | undefined;
}
