/** What `startOutreachForCompanies` gives. */
export interface OutreachStartResult {
  ok: boolean;
  success?: string;
  warning?: string;
  error?: string;
  startedCompanyIds: number[];
  failedCompanyIds: number[];
}

/** What `enrollAndStartOutreach` gives: show `message` as a toast of kind `tone`. */
export interface OutreachEnrollResult {
  /** At least some companies were started. */
  ok: boolean;
  /** They joined the pool and were to be started: counts of groups have changed. */
  enrolled: boolean;
  startedCompanyIds: number[];
  failedCompanyIds: number[];
  message: string;
  tone: 'success' | 'warning' | 'error';
}
