import type { RunNotification } from '@/agents/model/schedule';
import type { DeepPartial } from '@/platform/deep-patch';
import type { OutreachAuthoringMode, OutreachEmailStep } from './email-step';

export type OutreachExecutionMode = 'semi_auto' | 'full_auto';

/**
 * The companies that an assistant writes to: by description ("profile") or by the lists below ("fixed"). In the short form, the lists
 * narrow down the description.
 */
export interface OutreachTargeting {
  mode: 'profile' | 'fixed';
  /** Lower-case codes. */
  countries: string[];
  company_types: string[];
  contact_requirements: string[];
}

/** Working hours, accounts and channels of an assistant. */
export interface OutreachScheduleSlot {
  /** False while paused. */
  enabled: boolean;
  timezone: string;
  /** 0 is Sunday. */
  workdays: number[];
  /** "09:00-17:00"; an end that is not later than the start is on the next day. */
  work_hours: string;
  execution_mode: OutreachExecutionMode;
  /** Null: the user has emptied the field. */
  pool_capacity: number | null;
  linkedin_account_id: number | null;
  email_account_id: number | null;
  channels: string[];
}

/**
 * All settings of an outreach assistant; "prompt slots" is the service's name for them. Some have no field in the form and are saved
 * unchanged, such as `sender` and `product_images`.
 */
export interface OutreachPromptSlots {
  email: {
    /** HTML. */
    signature: string;
    product_images: unknown[];
    first_email_image: boolean;
    quote_previous: boolean;
    allow_images?: boolean;
    email_designer: { authoring_mode: OutreachAuthoringMode; steps: OutreachEmailStep[] };
    /** The sequence of older assistants; never written. */
    first_email_templates?: string[];
    follow_up_email_templates?: string[];
  };
  sender: { sender_name: string; value_props: string; sender_title: string };
  company: { company_name: string };
  prospect: {
    sea_group_ids: number[];
    target_products: string[];
    target_profile_description: string;
    targeting: OutreachTargeting;
  };
  schedule: OutreachScheduleSlot;
  copy_policy: { talking_hooks: string[]; send_preferences: string[]; send_prohibitions: string[] };
}
/** The settings as stored; older records lack fields and whole sections. */
export type StoredOutreachPromptSlots = DeepPartial<OutreachPromptSlots>;

export interface OutreachForm {
  name: string;
  avatar_url: string;
  description: string;
  prompt_slots: OutreachPromptSlots;
}

/** Settings that are stored in the assistant's schedule, a record of its own. */
export interface OutreachScheduleSettings {
  notification: RunNotification;
}
