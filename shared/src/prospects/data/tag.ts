/** The conditions of a saved filter as stored by the service. Only `filter/` reads and writes them. */
export interface ProspectFilterCriteria {
  company_name?: string;
  industries?: string[];
  /** "P1", "P2", "P3". */
  priorities?: string[];
  country_codes?: string[];
  tag_ids?: number[];
  /** 0: companies without a group. */
  sea_group_ids?: number[];
  contact_channels?: string[];
  key_contact_statuses?: string[];
  background_checks?: string[];
  outreach_returns?: string[];
  /** Days in the form "2026-03-07". */
  created_at_from?: string;
  created_at_to?: string;
  updated_at_from?: string;
  updated_at_to?: string;
}

export const QUICK_FILTER = 'QUICK_FILTER';

/** A label on companies, or a saved filter. */
export interface ProspectTag {
  id: number;
  name: string;
  /** Only system tags have one: three, six or eight hexadecimal digits. */
  color?: string | null;
  sort_order?: number | null;
  tag_type?: string | null;
  filter_criteria?: ProspectFilterCriteria | null;
  /** Tags without an owner belong to all users. */
  user_id?: string | number | null;
  is_deleted?: boolean | null;
}
