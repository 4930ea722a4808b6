/** An agent that looks for customers, or an assistant that writes to them: the service keeps both in one record. */
export type AgentType = 'acquisition' | 'linkedin_outreach';
export const ACQUISITION_AGENT = 'acquisition' satisfies AgentType;
export const OUTREACH_AGENT = 'linkedin_outreach' satisfies AgentType;

/** How the runs of an agent stand. */
export interface AudienceCard {
  is_running?: boolean;
  customer_count?: number;
  today_new_count?: number;
  latest_run_at?: string | null;
  /** Null when nobody said how many. */
  running_target_count?: number | null;
  running_found_count?: number;
  /** The chat in which the runs take place. */
  primary_chat_id?: number | null;
}

export interface AgentRecord<Slots = Record<string, unknown>> {
  id: number;
  name: string;
  user_id?: string;
  organization_id?: number | null;
  agent_type?: AgentType;
  /** An emoji or the name of a built-in character. */
  avatar_url?: string | null;
  description?: string | null;
  prompt_slots?: Slots;
  schedule_enabled?: boolean;
  schedule_cron?: string;
  schedule_chat_id?: number | null;
  audience_card?: AudienceCard;
  /** Outreach assistants only: something of theirs waits for the user's approval. */
  has_pending_approval?: boolean;
  /** Outreach assistants only. */
  can_change_email_account?: boolean;
  /** Outreach assistants only: how many companies they follow. */
  outreach_pool?: { total?: number };
  created_at?: string;
  updated_at?: string;
}

/** The customers that somebody looks for. */
export interface AgentIcp {
  /** Markets as one text, joined by "," or "、". */
  countries?: string;
  company_types?: string[];
  headcount_ranges?: string[];
  purchased_products?: string;
  extra_description?: string;
}

/** What an agent that looks for customers goes by; everything may be missing. */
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
    /** Older records hold a label or a number. */
    max_words?: string | number;
  };
  autofill_meta?: { source_url?: string };
}

export type AcquisitionAgent = AgentRecord<AgentPromptSlots>;

/** What creates an agent, and what its editor holds. */
export interface AgentCreateRequest<Slots = AgentPromptSlots> {
  agent_type: AgentType;
  name: string;
  description: string;
  avatar_url: string | null;
  prompt_slots: Slots;
  audience_locked?: boolean;
}
/** Only what it names changes: records merge, lists are replaced, null stays null. */
export type AgentUpdateRequest<Slots = AgentPromptSlots> = Partial<
  Omit<AgentCreateRequest<Slots>, 'agent_type' | 'prompt_slots'>
> & { prompt_slots?: DeepPartial<Slots> };

export type DeepPartial<T> = T extends readonly unknown[]
  ? T
  : T extends object
    ? { [Key in keyof T]?: DeepPartial<T[Key]> }
    : T;
