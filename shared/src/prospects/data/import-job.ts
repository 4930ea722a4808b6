/** Records of imports from the user's own files. */

export type ProspectImportState =
  | 'queued'
  | 'running'
  | 'done'
  | 'empty'
  | 'failed'
  | 'expired'
  | 'committed'
  | 'partial'
  | 'all_imported';

export interface ProspectImportCommitResult {
  created?: number;
  /** Known companies in which missing fields were filled. */
  filled?: number;
  skipped?: number;
  /** Points. */
  charged?: number;
  remaining_count?: number;
  all_imported?: boolean;
}

export interface ProspectImportJob {
  job_id: string;
  state?: ProspectImportState;
  files?: string[] | null;
  created_at?: string | null;
  /** The number of companies in the files. */
  entity_count?: number | null;
  imported_count?: number | null;
  remaining_count?: number | null;
  commit_summary?: ProspectImportCommitResult | null;
}

/** A company parsed from the files. It is sent back unchanged, including fields that are not listed here. */
export interface ProspectImportCompany {
  display_name?: string;
  domain?: string;
  website_url?: string;
  prospect_type?: string;
  country_code?: string;
  industry?: string;
  employees?: string;
  location?: string;
  phone?: string;
  email_addresses?: string[];
  key_words?: string[];
  facebook?: string;
  linkedin?: string;
  twitter?: string;
  instagram?: string;
  crunchbase?: string;
  whatsapp?: string;
  description?: string;
  key_contacts?: {
    name?: string;
    title?: string;
    email?: string;
    phone?: string;
    linkedin?: string;
    whatsapp?: string;
  }[];
  /** By an earlier commit of the same job. */
  imported?: boolean;
  skipped?: boolean;
}

export interface ProspectImportPreview {
  state?: ProspectImportState;
  companies?: ProspectImportCompany[];
  remaining_count?: number | null;
  summary?: ProspectImportCommitResult | null;
}

/** Effect and price of a commit. */
export interface ProspectImportCommitPreview {
  created?: number;
  filled?: number;
  skipped?: number;
  points?: number;
  balance?: number;
  affordable?: boolean;
}
