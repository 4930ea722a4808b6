import type {
  BackgroundCheckCardFile,
  BackgroundCheckSheetRow,
  CheckSource,
  CheckTaskStatus,
} from '@/bgcheck/types';

export type { CheckSource, CheckTaskStatus };
/** Shown as the company name until a card has been read. */
export const CARD_PLACEHOLDER = '（名片识别中）';
export type CompanyStatus = 'pending' | 'running' | 'succeeded' | 'failed' | 'canceled' | 'skipped';

/** One company of a task, in the queue. */
export const newItem = (
  queued_at: string,
  seq: number,
  company_name: string,
  domain: string | null = null,
  email: string | null = null,
) => ({
  seq,
  company_name,
  domain,
  email,
  status: 'pending' as CompanyStatus,
  queued_at,
  started_at: null as string | null,
  /** The answer in the task's chat that runs the check. */
  message_id: null as number | null,
  report_key: null as string | null,
  /** "free" if it used one of the monthly free checks; null if nothing was charged or it was refunded. */
  paid: null as 'free' | 'points' | null,
});
export interface CheckedCompany extends ReturnType<typeof newItem> {
  /** Queued again by a retry. */
  is_retried?: boolean;
}

export interface CheckTask {
  id: number;
  user_id: string;
  client_token: string;
  source: CheckSource;
  /** Null for older tasks, which get a chat when they start. */
  chat_id: number | null;
  extra_note: string;
  created_at: string;
  /** Companies read from cards need the user's confirmation. */
  to_confirm: boolean;
  /** Time at which the cards have been read. */
  read_at?: string;
  /** Set when the cards could not be read. */
  error_code?: string;
  card_files?: BackgroundCheckCardFile[];
  items: CheckedCompany[];
}

export interface SheetUpload {
  id: string;
  user_id: string;
  file_name: string;
  created_at: string;
  rows: BackgroundCheckSheetRow[];
  /** Number of further sheets with companies; only one sheet of a file is read. */
  other_lists?: number;
  /** Numbers of the submitted rows. */
  submitted: number[];
}
