import type { PoolTier } from '@/agents/calls/agents';
import type { StartingSettings } from './config-draft';
import type { StoredOutreachPromptSlots } from './form';

/** Data available to the quick start: knowledge base, prospects and mailboxes. */
export interface OutreachQuickStartReadiness {
  kb_ready: boolean;
  kb_building?: boolean;
  /** Why the knowledge base is not ready. */
  kb_reason?: string;
  eligible_prospect_count: number;
  email_accounts?: { operational?: boolean }[];
  pool_tier?: PoolTier | null;
  default_agent_name?: string;
  default_email_account_id?: number | null;
}

export interface OutreachQuickStartPayload extends StartingSettings {
  /** Stays the same when the request is retried. */
  idempotency_key: string;
  name: string;
  avatar_url: string | null;
  exclude_rules: string;
  prompt_slots: StoredOutreachPromptSlots;
}

export interface OutreachQuickStartJob {
  /** Any value but "succeeded" and "failed" means running. */
  status: 'succeeded' | 'failed' | (string & {});
  step?: 'creating_agent' | 'matching_prospects' | 'generating_plans' | 'completed' | (string & {});
  agent_id?: number | null;
  result?: { enrolled_count?: number; needs_mailbox?: boolean; planning_started?: boolean } | null;
  error_message?: string | null;
}
