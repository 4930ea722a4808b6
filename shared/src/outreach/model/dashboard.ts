/** Where a click on a dashboard figure leads: the tab and filter that show the counted mails or companies. */
export interface OutreachDashboardDrill {
  /**
   * All filters are optional and can be combined, so code that follows a drill must cope with any
   * subset, even an empty object.
   */
  tab?: string;
  status?: string;
  period?: string;
  start?: string;
  end?: string;
  sequence_no?: number;
  company_basic_id?: number;
  /** Filters the dashboard's own list of companies. */
  company_status?: string;
  pool_status?: string;
  /** Comma-separated. */
  advice_states?: string;
}

export interface OutreachDashboardKpi {
  key: string;
  label: string;
  /** Rates are between 0 and 1. */
  value: number;
  previous?: number;
  /**
   * `string & {}` accepts any string while editors still suggest the two literals. A switch over
   * this value therefore needs a default branch.
   */
  delta_kind?: 'count' | 'rate' | (string & {});
  unit?: string;
  subtitle?: string;
  drill?: OutreachDashboardDrill;
}

export interface OutreachDashboardAction {
  key: string;
  label: string;
  count: number;
  unit?: string;
  preview?: string;
  cta?: string;
  /**
   * Without a drill the action has no target to open.
   */
  drill?: OutreachDashboardDrill;
}
export interface OutreachDashboardSequenceRow {
  sequence_no: number;
  sent: number;
  opened: number;
  replied: number;
  bounced: number;
  open_rate: number;
  reply_rate: number;
  bounce_rate: number;
  suggestion?: string;
}
export interface OutreachDashboardCompanyRow {
  company_basic_id: number;
  /**
   * Optional, unlike the company's id, so a link to one assistant cannot rely on it.
   */
  agent_id?: number;
  company_name: string;
  country_name?: string;
  industry?: string;
  sent: number;
  opened: number;
  replied: number;
  bounced: number;
  last_touched_on?: string;
  status?: string;
  status_label?: string;
}

/** Parallel lists: the same index is the same day or month. */
export interface OutreachDashboardTrend {
  grain: 'day' | 'month' | (string & {});
  /**
   * The length of this list sets the number of points; the three lists below need a value at each
   * of its indexes.
   */
  labels: string[];
  sent: number[];
  open_rate: number[];
  reply_rate: number[];
  footnote?: string;
}
export interface OutreachDashboardTiming {
  /**
   * Null means that there is no median and differs from 0 days, so test for null rather than for a
   * falsy value.
   */
  open_median_days: number | null;
  reply_median_days: number | null;
  open_delta_days: number | null;
  reply_delta_days: number | null;
  buckets: { label: string; open: number; reply: number }[];
  footnote?: string;
}

export interface OutreachDashboardV2Data {
  /**
   * The only required part. A view must handle the absence of the other blocks one by one, as a
   * response with nothing but `kpis` is valid.
   */
  kpis: OutreachDashboardKpi[];
  actions?: OutreachDashboardAction[];
  period?: { kind: string; selector_label?: string; start?: string; end?: string };
  export?: { email_count: number; company_count: number; period_label?: string; note?: string };
  trend?: OutreachDashboardTrend;
  sequence?: { rows: OutreachDashboardSequenceRow[]; footnote?: string };
  companies?: {
    items: OutreachDashboardCompanyRow[];
    /**
     * A count of its own beside `items`; do not derive one from the other.
     */
    total: number;
    countries?: { code: string; name: string }[];
  };
  timing?: OutreachDashboardTiming;
  recent_connections?: { text?: string };
  agents?: { agent_id: number; agent_name?: string }[];
  subtitle?: string;
}
