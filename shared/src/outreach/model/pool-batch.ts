export type PoolBatchAction =
  | 'confirm_enroll'
  | 'human_takeover'
  | 'return_to_sea'
  | 'approve'
  | 'send_now'
  | 'pause'
  | 'resume';

/** One action for many companies of one assistant. Omit optional fields that have no value. */
export interface OutreachPoolBatchRequest {
  action: PoolBatchAction;
  company_basic_ids: number[];
  reason?: string;
  company_tag_ids?: number[];
  resume_paused?: true;
  send_immediately?: true;
}
export interface OutreachPoolBatchItem {
  company_basic_id: number;
  item_status?: 'queued' | 'running' | 'succeeded' | 'failed' | 'not_ready' | (string & {});
  ok?: boolean;
  /** "insufficient_points" when the user has too few points. */
  error?: string;
  /** Why it is not ready. */
  reason?: string;
}
export interface OutreachPoolBatch {
  batch_id: string;
  action: PoolBatchAction;
  /** "completed" or "failed"; any other value means running. */
  status: string;
  total: number;
  succeeded: number;
  items: OutreachPoolBatchItem[];
  error?: string | null;
}

/** The state of the service's search for new companies for a pool. */
export interface PoolFillStatus {
  status: 'in_progress' | 'done' | 'failed' | (string & {});
  skipped_reason?: string | null;
  recommended_count?: number;
  error?: { description?: string } | null;
}
