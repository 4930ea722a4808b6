import type { OutreachPoolMember } from './member';

export interface OutreachWorkbenchAgent {
  agent_id: number;
  agent_name: string;
  agent_avatar_url?: string;
  enabled?: boolean;
  /** Companies that need the user's approval. */
  pending_approval: number;
  total: number;
  /** Companies that match the filter. */
  matched_total?: number;
  has_mailbox?: boolean;
  /** Planning, searching companies or running a batch; poll while true. */
  planning_active?: boolean;
  target_profile_description?: string;
}

/** One page of companies, with their assistants and counts. */
export interface OutreachWorkbenchPage {
  agents: OutreachWorkbenchAgent[];
  items: OutreachPoolMember[];
  total: number;
  status_counts?: Partial<Record<string, number>>;
  /** Companies on all pages that batch actions can select. */
  selectable_total?: number;
  /** All of the user's customers, also those in no pool. */
  prospect_total?: number;
  /** Approved steps that are on hold until the user has enough points. */
  points_hold_steps?: number;
  points_balance?: number;
  unread_reply_count?: number;
  has_more?: boolean;
}
