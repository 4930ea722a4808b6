/** Result of `enrollAndStartOutreach`; show `message` as a toast of kind `tone`. */
export interface OutreachEnrollResult {
  /** At least some companies were started. */
  ok: boolean;
  /** Companies were added to the pool, so the counts of groups have changed. */
  enrolled: boolean;
  startedCompanyIds: number[];
  failedCompanyIds: number[];
  message: string;
  tone: 'success' | 'warning' | 'error';
}
