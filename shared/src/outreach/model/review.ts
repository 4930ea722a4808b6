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

/** What an assistant proposes and the user decides. */
export interface OutreachAgentReview {
  /** The service's own: it goes back as it came. */
  id: number | string;
  /** Others may come; they are not shown. */
  kind: OutreachReviewKind | (string & {});
  title?: string;
  created_at?: string;
  payload?: {
    companies?: PoolFillCandidate[];
    summary?: string;
    suggestion?: string;
    message_excerpt?: string;
    /** On "outreach_reject": no plan could be made. */
    plan_failure?: boolean;
  };
}

export interface ReviewFailure {
  company_basic_id?: number;
  code?: string;
  message?: string;
}
/** What a confirmation or a rejection has done, company by company. */
export interface ReviewOutcome {
  review: OutreachAgentReview;
  warning?: string;
  failures?: ReviewFailure[];
  results?: { company_basic_id?: number; ok?: boolean; action?: string; message?: string }[];
}
