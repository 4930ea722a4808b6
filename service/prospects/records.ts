/** A contact as the service stores it; the client reads it into its own form. */
export interface KeyContact {
  contact_uid: string;
  person_id: string;
  name: string;
  title: string;
  email: string;
  email_status: 'valid' | 'invalid' | 'unknown';
  email_locked: boolean;
  has_email: boolean;
  linkedin: string | null;
  phone: string | null;
  whatsapp: string | null;
}

/** A foreign company that was found for a user. */
export interface ProspectCompany {
  id: number;
  user_id: string;
  display_name: string;
  domain: string;
  website_url: string;
  prospect_type: string;
  country_code: string;
  employees: string;
  industry: string;
  location: string;
  phone: string;
  email_addresses: string[];
  key_words: string[];
  linkedin: string | null;
  facebook: string | null;
  key_contact: KeyContact[];
  company_empty: boolean;
  priority: 'p1' | 'p2' | 'p3' | null;
  tags: { id: number; name: string; color: string; sort_order: number }[];
  sea_groups: { id: number; name: string; is_default: boolean; sort_order: number }[];
  has_background_check: boolean;
  acquisition_role: string;
  is_latest_acquisition_round: boolean;
  unlock_contacts_unit_points: number;
  trade_presence: {
    data_source: string;
    total: number;
    start_date: string;
    end_date: string;
    updated_at: string;
  }[];
  trade_record: CustomsRecord[];
  /** The lists that hold it. */
  chat_card_ids: number[];
  is_read: boolean;
  is_deleted: boolean;
  created_at: string;
  updated_at: string;
}

export interface CustomsRecord {
  id: string;
  role: 'importer' | 'exporter';
  database: string;
  billNo: string;
  date: string;
  hsCode: string[];
  goodsDesc: string[];
  productTag: string[];
  weight: number;
  quantity: number;
  quantityUnit: string;
  portOfDeparture: string;
  portOfArrival: string;
  transportType: string;
  countryOfOrigin: string;
  countryOfDestination: string;
  sumOfUsd: number;
  importer: string;
  exporter: string;
}
