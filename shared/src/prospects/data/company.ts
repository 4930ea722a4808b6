import type { ProspectSeaGroup } from './sea-group';
import type { ProspectTag } from './tag';

/**
 * Records of a prospect as parsed by `read-company.ts`: a field may be missing or null, but never has another type.
 */

/** A contact as stored. Screens use `ProspectKeyContact`, except the edit form and `rules/pool-gate.ts`. */
export interface RawContact {
  /** Identifies the contact permanently within the company. */
  contact_uid?: string | null;
  /** The contact's id at the source of the data. */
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
  /** As formatted by the source. */
  phone_raw?: string | null;
  phone_source?: string | null;
  phone_revealed_at?: string | null;
  whatsapp?: string | null;
  whatsapp_status?: string | null;
  whatsapp_checked_at?: string | null;
}

/** A report about a company, written in a chat. */
export interface CompanyReportFile {
  id: number | string;
  /** Its storage key. */
  key?: string | null;
  /** The chat in which it was written. */
  chat_id?: number | string | null;
  meta?: { file_name?: string | null } | null;
}

/** A chat that analysed a company. */
export interface CompanyChatLink {
  chat_id?: number | string | null;
  chat?: { id: number | string; name?: string | null; created_at?: string | null } | null;
  /** The analysis, see `rules/ai-analysis.ts`. */
  additional_info?: unknown;
  files?: CompanyReportFile[] | null;
}

/** Summary of the customs records from one source. */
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

/**
 * A foreign company that was found for the user or imported. Only `id` is always set; lists lack `description`,
 * `trade_record` and `chats`.
 */
export interface ProspectCompany {
  id: number;
  /** The owner. */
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
  /** "-" means none. */
  email_addresses?: string[] | null;
  key_words?: string[] | null;
  facebook?: string | null;
  linkedin?: string | null;
  twitter?: string | null;
  instagram?: string | null;
  crunchbase?: string | null;
  whatsapp?: string | null;
  key_contact?: RawContact[] | null;
  /** True if a search for contacts found none. */
  company_empty?: boolean | null;

  /** "p1", "p2" or "p3"; missing until the company is assessed. */
  priority?: string | null;
  tags?: ProspectTag[] | null;
  /** Its group; at most one. */
  sea_groups?: CompanySeaGroup[] | null;
  /** The outreach assistant whose pool contains it. */
  outreach_agent?: CompanyOutreachAgent | null;
  /** Set when an outreach assistant has returned the company. */
  outreach_return?: CompanyOutreachReturn | null;
  /** Outreach status. */
  status?: string | null;
  has_background_check?: boolean | null;
  background_check_in_progress?: boolean | null;
  /** "extra" for a related company outside the search target. */
  acquisition_role?: string | null;
  /** Only in the list of a chat card; false for companies of earlier rounds. */
  is_latest_acquisition_round?: boolean | null;
  is_agent_acquired?: boolean | null;
  /** Points for a contact search; 50 if missing. */
  unlock_contacts_unit_points?: number | null;
  trade_presence?: TradePresenceEntry[] | null;
  /** Raw customs records. */
  trade_record?: unknown[] | null;
  chats?: CompanyChatLink[] | null;
  /** The chat cards whose lists contain it. */
  chat_card_ids?: number[] | null;
  is_read?: boolean | null;
  is_deleted?: boolean | null;
  deleted_at?: string | null;
  created_at?: string | null;
  updated_at?: string | null;
}
