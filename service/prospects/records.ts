import type { inventCustoms } from './invent';
import type { CheckFindings } from '../background-check/findings';

/** A contact as stored by the service; the client converts it. */
export interface KeyContact {
  contact_uid: string;
  person_id: string;
  name: string;
  title: string;
  email: string;
  email_status: 'valid' | 'invalid' | 'unknown';
  email_verified_at?: string;
  /** The address exists, but the user has not paid for it yet. */
  email_locked: boolean;
  /** False once a search for an address found none. */
  has_email: boolean;
  linkedin: string | null;
  phone: string | null;
  /** As written in the source. */
  phone_raw?: string;
  phone_revealed_at?: string;
  whatsapp: string | null;
  whatsapp_status?: 'valid' | 'invalid' | 'unknown';
  whatsapp_checked_at?: string;
}

/** A contact with nothing filled in. */
export const EMPTY_CONTACT: KeyContact = {
  contact_uid: '',
  person_id: '',
  name: '',
  title: '',
  email: '',
  email_status: 'unknown',
  email_locked: false,
  has_email: true,
  linkedin: null,
  phone: null,
  whatsapp: null,
};

/** The state of a company that was just found. */
export const newCompanyDefaults = (time: string) => ({
  facebook: null as string | null,
  twitter: null as string | null,
  instagram: null as string | null,
  crunchbase: null as string | null,
  whatsapp: null as string | null,
  unlock_contacts_unit_points: 50,
  tag_ids: [] as number[],
  sea_group_id: null as number | null,
  /** The outreach assistant whose pool contains the company. */
  outreach_agent_id: null as number | null,
  /** Set when the company returned from an assistant's pool to its group. */
  outreach_return: null as { last_followed_at: string; agent_name: string; reason: string } | null,
  /** Status of the outreach. */
  status: null as string | null,
  has_background_check: false,
  background_check_in_progress: false,
  /** "extra" when it was found in addition to the requested companies. */
  acquisition_role: '',
  is_agent_acquired: false,
  /** Lists in which it is a result of an earlier round. */
  earlier_round_card_ids: [] as number[],
  is_read: false,
  /** Time at which it was moved to the recycle bin. */
  deleted_at: null as string | null,
  created_at: time as string | null,
  updated_at: time,
});

/** A foreign company that was found for a user. `response-bodies.ts` converts it for the client. */
export interface ProspectCompany extends ReturnType<typeof newCompanyDefaults> {
  id: number;
  user_id: string;
  display_name: string;
  domain: string;
  /** "unreachable" when the site does not respond. */
  website_url: string;
  description: string;
  prospect_type: string;
  country_code: string;
  employees: string;
  industry: string;
  location: string;
  phone: string;
  email_addresses: string[];
  key_words: string[];
  linkedin: string | null;
  key_contact: KeyContact[];
  /** A search for contacts found none. */
  company_empty: boolean;
  priority: 'p1' | 'p2' | 'p3' | null;
  /** Result of the latest background check. */
  check_findings?: CheckFindings;
  /** Lists that contain the company. */
  chat_card_ids: number[];
  /** Summary of its customs records. */
  trade_presence: {
    data_source: string;
    total: number;
    start_date: string;
    end_date: string;
    updated_at: string;
  }[];
}

/** A label or a saved filter. */
export interface ProspectTag {
  id: number;
  /** Null for system tags, which all users see. */
  user_id: string | null;
  name: string;
  /** Only system tags have a color. */
  color: string | null;
  sort_order: number;
  tag_type: 'QUICK_FILTER' | null;
  filter_criteria: Record<string, unknown> | null;
  is_deleted: boolean;
}

/** A group of the "public sea" (公海): the companies that no assistant is working on. A company is in at most one group. */
export const newSeaGroup = (id: number, user_id: string, name: string, sort_order: number) => ({
  id,
  user_id,
  name,
  is_default: sort_order === 1,
  sort_order,
});
export type SeaGroup = ReturnType<typeof newSeaGroup>;

export type CustomsRecord = ReturnType<typeof inventCustoms>[number];
