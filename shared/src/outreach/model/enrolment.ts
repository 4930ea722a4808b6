import type { OutreachExecutionMode } from './form';

/** What became of one company that was to join a pool. */
export interface PoolAddRow {
  company_basic_id: number;
  /** Missing: it is new in the pool. Others may come, such as "unchanged". */
  action?: 'added' | 'moved' | 'rejected' | (string & {});
  detail?: 'no_key_contact' | 'no_key_contact_email' | (string & {});
}

/** At most 20 companies go into one start. */
export interface WorkflowStartRequest {
  company_basic_ids: number[];
  agent_id: number;
  email_account_id?: number;
  linkedin_account_id?: number;
  execution_mode?: OutreachExecutionMode;
  scenario?: string;
}
export interface WorkflowStartItem {
  company_basic_id: number;
  ok: boolean;
  error?: string;
  message?: string;
}
/** Stands in the answer itself, not under `data`. Status 200, 202 (accepted for later) or 207 (some failed). */
export interface WorkflowStartAnswer {
  items?: WorkflowStartItem[];
  batch_id?: string;
}
