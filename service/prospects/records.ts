import type { inventCustoms, summaryOfYear } from './invent';

type AccountStatus = 'valid' | 'invalid' | 'unknown';
/** A contact with nothing filled in. */
export const EMPTY_CONTACT = {
  contact_uid: '',
  person_id: '',
  name: '',
  title: '',
  email: '',
  email_status: 'unknown' as AccountStatus,
  /** The address exists, but the user has not paid for it yet. */
  email_locked: false,
  /** False once a search for an address found none. */
  has_email: true,
  linkedin: null as string | null,
  phone: null as string | null,
  whatsapp: null as string | null,
};
type EmptyContact = typeof EMPTY_CONTACT;
/** A contact as stored by the service; the client converts it. */
export interface KeyContact extends EmptyContact {
  email_verified_at?: string;
  /** As written in the source. */
  phone_raw?: string;
  phone_revealed_at?: string;
  whatsapp_status?: AccountStatus;
  whatsapp_checked_at?: string;
}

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

/** What is known of a company. */
export const emptyCompany = () => ({
  display_name: '',
  domain: '',
  /** "unreachable" when the site does not respond. */
  website_url: '',
  description: '',
  prospect_type: '',
  country_code: '',
  employees: '',
  industry: '',
  location: '',
  phone: '',
  email_addresses: [] as string[],
  key_words: [] as string[],
  linkedin: null as string | null,
  key_contact: [] as KeyContact[],
  /** A search for contacts found none. */
  company_empty: false,
  priority: null as 'p1' | 'p2' | 'p3' | null,
  /** Lists that contain the company. */
  chat_card_ids: [] as number[],
  /** Summaries of its customs records. */
  trade_presence: [] as ReturnType<typeof summaryOfYear>[],
});
type Company = ReturnType<typeof emptyCompany> & ReturnType<typeof newCompanyDefaults>;
/** A foreign company that was found for a user. `response-bodies.ts` converts it for the client. */
export interface ProspectCompany extends Company {
  id: number;
  user_id: string;
}

/** A label; system tags have no user and are shown to all. Saved filters have a type and criteria. */
export const newTag = (id: number, user_id: string | null, name: string) => ({
  id,
  user_id,
  name,
  /** Only system tags have a color. */
  color: null as string | null,
  sort_order: id,
  tag_type: null as 'QUICK_FILTER' | null,
  filter_criteria: null as Record<string, unknown> | null,
  is_deleted: false,
});
export type ProspectTag = ReturnType<typeof newTag>;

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
