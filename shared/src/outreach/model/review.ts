import type { OutreachPlanCard } from './plan';

export type OutreachReviewKind = 'outreach_pool_fill' | 'outreach_complete' | 'outreach_reject';

/** A company that the assistant proposes for its pool. */
export interface PoolFillCandidate {
  company_basic_id: number;
  reason?: string;
  /** 0 to 1. */
  score?: number;
  enroll_error?: string;
  plan?: OutreachPlanCard;
}

/** A proposal of an assistant that the user confirms or rejects. */
export interface OutreachAgentReview {
  /** Sent back unchanged, so its type matters. */
  id: number | string;
  /** Unknown kinds are not shown. */
  kind: OutreachReviewKind | (string & {});
  title?: string;
  created_at?: string;
  payload?: {
    companies?: PoolFillCandidate[];
    summary?: string;
    suggestion?: string;
    message_excerpt?: string;
    /** Only for "outreach_reject": planning failed. */
    plan_failure?: boolean;
  };
}

export interface ReviewFailure {
  company_basic_id?: number;
  code?: string;
  message?: string;
}
/** The result of a confirmation or rejection, for each company. */
export interface ReviewOutcome {
  review: OutreachAgentReview;
  warning?: string;
  failures?: ReviewFailure[];
  results?: { company_basic_id?: number; ok?: boolean; action?: string; message?: string }[];
}
