import type { OutreachPoolMember } from './member';

export interface OutreachWorkbenchAgent {
  agent_id: number;
  agent_name: string;
  agent_avatar_url?: string | null;
  enabled?: boolean;
  /** Companies that wait for the user. */
  pending_approval: number;
  total: number;
  /** Those among them that fit the filter. */
  matched_total?: number;
  has_mailbox?: boolean;
  /** It plans, looks for companies or works on a batch: look again soon. */
  planning_active?: boolean;
  target_profile_description?: string;
}

/** The companies of all assistants, or of some. */
export interface OutreachWorkbenchPage {
  agents: OutreachWorkbenchAgent[];
  items: OutreachPoolMember[];
  total: number;
  status_counts?: Partial<Record<string, number>>;
  selectable_total?: number;
  prospect_total?: number;
  /** Approved steps that wait for points. */
  points_hold_steps?: number;
  points_balance?: number;
  unread_reply_count?: number;
  has_more?: boolean;
}
