import type { OutreachExecutionMode } from './form';

/** The result for one company that was added to a pool. */
export interface PoolAddRow {
  company_basic_id: number;
  /** Missing means "added". The service may send other values, such as "unchanged". */
  action?: 'added' | 'moved' | 'rejected' | (string & {});
  detail?: 'no_key_contact' | 'no_key_contact_email' | (string & {});
}

/** Contains at most 20 companies. */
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
/** The response body itself, not wrapped in `data`. Status 200, 202 (queued) or 207 (some failed). */
export interface WorkflowStartResponse {
  items?: WorkflowStartItem[];
  batch_id?: string;
}
