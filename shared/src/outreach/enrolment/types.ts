/** Result of `enrollAndStartOutreach`; show `message` as a toast of kind `tone`. */
export interface OutreachEnrollResult {
  isAnyStarted: boolean;
  /** The pool may have changed, even if no company was started. */
  hasChangedPool: boolean;
  startedCompanyIds: number[];
  failedCompanyIds: number[];
  message: string;
  tone: 'success' | 'warning' | 'error';
}
