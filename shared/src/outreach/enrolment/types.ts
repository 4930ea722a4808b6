/** Result of `enrollAndStartOutreach`; show `message` as a toast of kind `tone`. */
export interface OutreachEnrollResult {
  isAnyStarted: boolean;
  /** Companies were added to the pool. Those that could not be started may still be in it. */
  hasChangedPool: boolean;
  startedCompanyIds: number[];
  failedCompanyIds: number[];
  message: string;
  tone: 'success' | 'warning' | 'error';
}
