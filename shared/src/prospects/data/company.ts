import type { ProspectSeaGroup } from './sea-group';
import type { ProspectTag } from './tag';

/** The records of a prospect, as `read-company.ts` lets them in: a field may be missing or null, never of another type. */

/** A person at a prospect. Screens show `ProspectKeyContact`; only the form that changes people starts from this. */
export interface RawContact {
  /** Stays the same for the person as long as the company is known. */
  contact_uid?: string | null;
  /** The person at the source of the contacts. */
  person_id?: string | null;
  name?: string | null;
  full_name?: string | null;
  title?: string | null;
  role?: string | null;
  email?: string | null;
  email_status?: string | null;
  email_verified_at?: string | null;
  email_locked?: boolean | null;
  has_email?: boolean | null;
  unlockable?: boolean | null;
  linkedin?: string | null;
  twitter?: string | null;
  phone?: string | null;
  /** As the source wrote it. */
  phone_raw?: string | null;
  phone_source?: string | null;
  phone_revealed_at?: string | null;
  whatsapp?: string | null;
  whatsapp_status?: string | null;
  whatsapp_checked_at?: string | null;
}

/** A report that a chat wrote about a company. */
export interface CompanyReportFile {
  id: number | string;
  /** Where it is stored. */
  key?: string | null;
  /** The chat that wrote it. */
  chat_id?: number | string | null;
  meta?: { file_name?: string | null } | null;
}

/** A chat that looked closely at a company. */
export interface CompanyChatLink {
  chat_id?: number | string | null;
  chat?: { id: number | string; name?: string | null; created_at?: string | null } | null;
  /** What it made of the company, see `rules/ai-analysis.ts`. */
  additional_info?: unknown;
  files?: CompanyReportFile[] | null;
}

/** Customs records of one source in short. */
export interface TradePresenceEntry {
  /** "中国" or "全球". */
  data_source?: string | null;
  total?: number | null;
  start_date?: string | null;
  end_date?: string | null;
  updated_at?: string | null;
}

export type CompanySeaGroup = Pick<ProspectSeaGroup, 'id' | 'name' | 'is_default' | 'sort_order'>;
export interface CompanyOutreachAgent {
  id: number;
  name?: string | null;
}
export interface CompanyOutreachReturn {
  last_followed_at?: string | null;
  agent_name?: string | null;
  reason?: string | null;
}

/** A foreign company that was found for the user or imported. Only the id is certain to be there. */
export interface ProspectCompany {
  id: number;
  /** Whose prospect it is. */
  user_id?: string | null;
  display_name?: string | null;
  domain?: string | null;
  /** "unreachable" when the site is dead. */
  website_url?: string | null;
  description?: string | null;
  prospect_type?: string | null;
  country_code?: string | null;
  employees?: string | null;
  industry?: string | null;
  location?: string | null;
  phone?: string | null;
  /** "-" stands for none. */
  email_addresses?: string[] | null;
  key_words?: string[] | null;
  facebook?: string | null;
  linkedin?: string | null;
  twitter?: string | null;
  instagram?: string | null;
  crunchbase?: string | null;
  whatsapp?: string | null;
  key_contact?: RawContact[] | null;
  /** True once somebody has looked for people there and found none. */
  company_empty?: boolean | null;

  /** "p1", "p2", "p3"; anything else means none. */
  priority?: string | null;
  tags?: ProspectTag[] | null;
  /** The group that holds it, one at most. */
  sea_groups?: CompanySeaGroup[] | null;
  /** The assistant in whose pool it is. */
  outreach_agent?: CompanyOutreachAgent | null;
  /** Set once an assistant has handed it back. */
  outreach_return?: CompanyOutreachReturn | null;
  /** How its outreach stands. */
  status?: string | null;
  has_background_check?: boolean | null;
  background_check_in_progress?: boolean | null;
  /** "extra" for a company that was found beside what was looked for. */
  acquisition_role?: string | null;
  /** Only in the list of a chat card: false for companies of earlier rounds. */
  is_latest_acquisition_round?: boolean | null;
  is_agent_acquired?: boolean | null;
  /** Points that looking for people there costs; 50 when missing. */
  unlock_contacts_unit_points?: number | null;
  trade_presence?: TradePresenceEntry[] | null;
  /** Customs records as they came. */
  trade_record?: unknown[] | null;
  chats?: CompanyChatLink[] | null;
  /** The lists of prospects that hold it. */
  chat_card_ids?: number[] | null;
  is_read?: boolean | null;
  is_deleted?: boolean | null;
  deleted_at?: string | null;
  created_at?: string | null;
  updated_at?: string | null;
}
