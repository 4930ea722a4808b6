import type { ProspectKeyContact } from '@/prospects/data/key-contact';
import type { OutreachPlanCard } from './plan';
import type { OutreachAgentReview } from './review';

type OutreachPoolStatus =
  | 'pending_outreach'
  | 'pending_approval'
  | 'in_progress'
  | 'completed'
  | 'cancelled'
  | 'paused'
  | 'awaiting_human'
  | 'connected'
  | 'exited';

/** One company in an assistant's pool. */
export interface OutreachPoolMember {
  company_basic_id: number;
  agent_id?: number;
  display_name?: string | null;
  domain?: string | null;
  website_url?: string | null;
  country_code?: string | null;
  industry?: string | null;
  employees?: string | null;
  key_contact?: ProspectKeyContact[] | null;
  email_addresses?: string[] | null;
  /** False once the company has left. */
  in_pool?: boolean;
  pool_status?: OutreachPoolStatus | (string & {});
  /** The service's label; preferred over the client's. */
  pool_status_label?: string;
  has_pending_review?: boolean;
  pending_review_count?: number;
  reviews?: OutreachAgentReview[];
  /** Missing until the assistant has made a plan. */
  plan?: OutreachPlanCard;
  enrolled_at?: string;
  last_sent_at?: string | null;
}
