/** Stands for the companies on a card that the service is still reading. */
export const CARD_RECOGNITION_PLACEHOLDER_NAME = '（名片识别中）';

/** Where the companies of a check come from. */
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

/** A company to check. What is not known is left out. */
export interface BackgroundCheckCompanyInput {
  company_name: string;
  domain?: string;
  email?: string;
  /** The row of the sheet that it came from. */
  source_row?: number;
  extra?: Record<string, string>;
  raw_row?: string;
  prospect_company_basic_id?: number;
  match_level?: string | null;
}

/** An image that has been put into storage. */
export interface BackgroundCheckCardFile {
  key: string;
  mime_type: string;
  origin_file_name?: string;
}

export interface NewBackgroundCheckTask {
  /** The service makes one task for each, however often it is asked. */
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
    /** Its conversation. */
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

/** One company that has been, is or will be checked. */
export interface BackgroundCheckRecord {
  record_id: string | number;
  /** "task" for those of a task; only they can be cancelled or tried again. */
  origin: string;
  task_id?: number | null;
  /** Its place in the task. */
  seq?: number;
  task_status?: CheckTaskStatus | null;
  /** "pending", "running", "succeeded", "failed", "canceled", "skipped", and what the service may add. */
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

/** How many companies wait or are being checked; each user has one queue. */
export interface BackgroundCheckQueue {
  queue_limit: number;
  used_companies: number;
  remaining_companies: number;
  task_company_limit: number;
  active_task_count: number;
  tasks: {
    task_id: number;
    status: 'pending' | 'running';
    /** 1 is the next one. */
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
  /** It names a company. */
  valid: boolean;
  duplicate: boolean;
  likely_header: boolean;
  extra?: Record<string, string>;
}

/** A file that has been uploaded within the last day. */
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
  /** The most rows that can be submitted at once. */
  submit_limit?: number;
  submitted_row_nos?: number[];
}

/** Which records to list; what is absent does not matter. */
export interface BackgroundCheckRecordQuery {
  page: number;
  page_size: number;
  keyword?: string | undefined;
  source?: string | undefined;
  status?: string | undefined;
}
