export type PoolBatchAction =
  | 'confirm_enroll'
  | 'human_takeover'
  | 'return_to_sea'
  | 'approve'
  | 'send_now'
  | 'pause'
  | 'resume';

/** One action for many companies of one assistant. Optional fields are sent only when they say something. */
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
  /** "insufficient_points": the user's points ran out. */
  error?: string;
  /** Why it is not ready. */
  reason?: string;
}
export interface OutreachPoolBatch {
  batch_id: string;
  action: PoolBatchAction;
  /** "completed", "failed", or still at work. */
  status: string;
  total: number;
  succeeded: number;
  items: OutreachPoolBatchItem[];
  error?: string | null;
}

/** The search for companies that fit into a pool. */
export interface PoolFillStatus {
  status: 'in_progress' | 'done' | 'failed' | (string & {});
  skipped_reason?: string | null;
  recommended_count?: number;
  error?: { description?: string } | null;
}
