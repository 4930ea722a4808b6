/** A person at a prospect, as the service sends it. */
export interface KeyContact {
  contact_uid?: string;
  name?: string | null;
  title?: string | null;
  email?: string | null;
  email_status?: string | null;
  email_locked?: boolean | null;
  linkedin?: string | null;
  phone?: string | null;
  whatsapp?: string | null;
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
  /** What it made of the company, see `ai-analysis.ts`. */
  additional_info?: unknown;
  files?: CompanyReportFile[] | null;
}

/** A foreign company that was found for the user. Only the id is certain to be there. */
export interface ProspectCompany {
  id: number;
  display_name?: string | null;
  domain?: string | null;
  website_url?: string | null;
  country_code?: string | null;
  location?: string | null;
  industry?: string | null;
  employees?: string | null;
  phone?: string | null;
  email_addresses?: string[] | null;
  key_words?: string[] | null;
  key_contact?: KeyContact[] | null;
  priority?: string | null;
  trade_presence?: { total?: number; start_date?: string; end_date?: string }[] | null;
  /** Customs records as they came. */
  trade_record?: unknown[] | null;
  chats?: CompanyChatLink[] | null;
  /** True once somebody has looked for people there and found none. */
  company_empty?: boolean | null;
  /** Points that looking for people there costs. */
  unlock_contacts_unit_points?: number | null;
  /** The lists of prospects that hold it. */
  chat_card_ids?: number[] | null;
  is_deleted?: boolean | null;
}
