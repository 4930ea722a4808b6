import type {
  BackgroundCheckCardFile,
  BackgroundCheckSheetRow,
  CheckSource,
  CheckTaskStatus,
} from '@/bgcheck/types';

export type { CheckSource, CheckTaskStatus };
/** The name of whatever a card shows, until it has been read. */
export const CARD_PLACEHOLDER = '（名片识别中）';
export type CompanyStatus = 'pending' | 'running' | 'succeeded' | 'failed' | 'canceled' | 'skipped';

/** One company of a task. */
export interface CheckedCompany {
  seq: number;
  company_name: string;
  domain: string | null;
  email: string | null;
  status: CompanyStatus;
  /** ISO time since which it waits. */
  queued_at: string;
  started_at: string | null;
  /** The answer in the task's chat that checks it. */
  message_id: number | null;
  report_key: string | null;
  /** What its check has taken; null for nothing, or when it was given back. */
  paid: 'free' | 'points' | null;
  /** Somebody has asked for it once more. */
  is_retried?: boolean;
}

export interface CheckTask {
  id: number;
  user_id: string;
  client_token: string;
  source: CheckSource;
  /** Those from the time before a task had one get theirs when they begin. */
  chat_id: number | null;
  extra_note: string;
  created_at: string;
  /** Companies read from cards wait for the user's word. */
  to_confirm: boolean;
  /** When the cards have been read. */
  read_at?: string;
  /** Why reading them failed. */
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
  /** Sheets of the file with further companies: an upload has the rows of one. */
  other_lists?: number;
  submitted: number[];
}
