import type { DeepPartial } from '@/platform/deep-patch';

/** An agent that searches customers, or an outreach assistant that writes to them. Both share one record. */
export type AgentType = 'acquisition' | 'linkedin_outreach';
export const ACQUISITION_AGENT = 'acquisition' satisfies AgentType;
export const OUTREACH_AGENT = 'linkedin_outreach' satisfies AgentType;

/** The state of an agent's runs, shown on its card. */
export interface AudienceCard {
  is_running?: boolean;
  customer_count?: number;
  today_new_count?: number;
  latest_run_at?: string;
  /** Missing if no number was set. */
  running_target_count?: number;
  running_found_count?: number;
  /** The chat in which the runs take place; null after it was deleted. */
  primary_chat_id?: number | null;
}

export interface AgentRecord<Slots = Record<string, unknown>> {
  id: number;
  name: string;
  user_id?: string;
  organization_id?: number;
  agent_type?: AgentType;
  /** An emoji or the name of a built-in character. */
  avatar_url?: string | null;
  description?: string;
  /** The agent's configuration. */
  prompt_slots?: Slots;
  schedule_enabled?: boolean;
  schedule_cron?: string;
  schedule_chat_id?: number | null;
  audience_card?: AudienceCard;
  /** Outreach assistants only: something needs the user's approval. */
  has_pending_approval?: boolean;
  /** Outreach assistants only. */
  can_change_email_account?: boolean;
  /** Outreach assistants only: the number of companies they follow. */
  outreach_pool?: { total?: number };
  created_at?: string;
  updated_at?: string;
}

/** The ideal customer profile: which companies to search. */
export interface AgentIcp {
  /** Markets as one text, joined by "," or "、". */
  countries?: string;
  company_types?: string[];
  headcount_ranges?: string[];
  purchased_products?: string;
  extra_description?: string;
}

/** The configuration of a customer-search agent. */
export interface AgentPromptSlots {
  seller?: { company_name?: string; main_products?: string; selling_points?: string };
  icp?: AgentIcp;
  priority?: { p1?: string; p2?: string; p3?: string };
  run?: { target_lead_count?: number };
  contact_policy?: {
    /** Missing counts as on. */
    enabled?: boolean;
    accepted_channels?: string[];
    target_titles?: string[];
    allow_generic_email?: boolean;
    email_verification?: string;
  };
  email_style?: {
    enabled?: boolean;
    outreach_target?: string;
    tone_notes?: string;
    language?: string;
    /** A label or a number in older records. */
    max_words?: string | number;
  };
  autofill_meta?: { source_url?: string };
}

export type AcquisitionAgent = AgentRecord<AgentPromptSlots>;

/** The request that creates an agent, and the form in its editor. */
export interface AgentCreateRequest<Slots = AgentPromptSlots> {
  agent_type: AgentType;
  name: string;
  description: string;
  avatar_url: string | null;
  prompt_slots: Slots;
  audience_locked?: boolean;
}
/** A partial change, applied as by `deepPatch`. */
export type AgentUpdateRequest<Slots = AgentPromptSlots> = Partial<
  Omit<AgentCreateRequest<Slots>, 'agent_type' | 'prompt_slots'>
> & { prompt_slots?: DeepPartial<Slots> };
