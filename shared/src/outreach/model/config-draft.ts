import type { OutreachEmailStep } from './email-step';
import type { OutreachExecutionMode, OutreachPromptSlots, StoredOutreachPromptSlots } from './form';

/** The settings that a new assistant needs. */
export interface StartingSettings {
  email_account_id: number | null;
  target_profile_description: string;
  exclude_rules?: string;
  signature: string;
  execution_mode: OutreachExecutionMode;
  workdays: number[];
  work_hours: string;
  timezone: string;
  pool_capacity: number;
  sea_group_ids: number[];
  company_basic_ids: number[];
  email_steps: OutreachEmailStep[];
}

/** The service's suggestion for a new assistant. */
export interface OutreachConfigDraft extends StartingSettings {
  source: 'kb' | 'prospects';
  source_label?: string;
  agent_name: string;
  company?: Partial<OutreachPromptSlots['company']>;
  sender?: Partial<OutreachPromptSlots['sender']>;
  copy_policy?: Partial<OutreachPromptSlots['copy_policy']>;
  sample_count?: number;
}

/** Changes to a form that the service derives from the knowledge base. */
export interface OutreachKbDraft {
  patch?: StoredOutreachPromptSlots & { name?: string };
  /** The knowledge base was too large to be read completely. */
  truncated?: boolean;
}
/** Why no draft could be created from the knowledge base. */
export type KbDraftFailureReason =
  | 'building'
  | 'no_binding'
  | 'read_failed'
  | 'session_failed'
  | 'empty_draft';

export interface OutreachEmailPreviewRequest {
  step: Pick<
    OutreachEmailStep,
    'goal' | 'tone' | 'content_points' | 'constraints' | 'notes' | 'source_template'
  >;
  signature: string;
  company: OutreachPromptSlots['company'];
  sender: OutreachPromptSlots['sender'];
  copy_policy?: OutreachPromptSlots['copy_policy'];
  targeting_mode: 'profile' | 'fixed';
  target_products: string[];
  target_profile_description: string;
  email_kind: 'first' | 'follow_up';
  /** 0 for the first preview; incremented for each further version. */
  variant: number;
}
export interface OutreachEmailPreview {
  subject: string;
  body_text: string;
  sample_prospect: { company_name?: string; contact_name?: string };
}
