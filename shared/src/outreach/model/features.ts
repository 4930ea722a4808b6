/** Outreach features that the service enables for a user. */
export interface OutreachV2Flags {
  workbench: boolean;
  dashboard_v2: boolean;
  email_records: boolean;
  /** The short form of an assistant. */
  form_v2: boolean;
  quick_start: boolean;
}
export const OUTREACH_V2_FLAGS_OFF: OutreachV2Flags = {
  workbench: false,
  dashboard_v2: false,
  email_records: false,
  form_v2: false,
  quick_start: false,
};

/** Flags are valid only when `status` is "ready"; after an error a feature must not count as disabled. */
export interface OutreachFeaturesSnapshot {
  identity: string | null;
  status: 'idle' | 'loading' | 'ready' | 'error';
  flags: OutreachV2Flags;
  error: string | null;
}
