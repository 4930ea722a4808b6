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

export const newTask = (id: number, user_id: string, source: CheckSource, created_at: string) => ({
  id,
  user_id,
  source,
  created_at,
  client_token: '',
  /** Null for older tasks, which get a chat when they start. */
  chat_id: null as number | null,
  extra_note: '',
  /** Companies read from cards need the user's confirmation. */
  to_confirm: false,
  items: [] as CheckedCompany[],
});
export interface CheckTask extends ReturnType<typeof newTask> {
  /** Time at which the cards have been read. */
  read_at?: string;
  /** Set when the cards could not be read. */
  error_code?: string;
  card_files?: BackgroundCheckCardFile[];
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
