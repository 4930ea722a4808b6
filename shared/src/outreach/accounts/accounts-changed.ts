import { appEventEmitter } from '@/platform/events';
import { OUTREACH_ACCOUNTS_CHANGED } from '../events';
import type { OutreachEmailAccount } from '../model/mailbox';

export const triggerOutreachAccountsChanged = (): void => appEventEmitter.emit(OUTREACH_ACCOUNTS_CHANGED);

/** Forms reload their accounts then, and the workbench its companies, which may wait for a mailbox. */
export function subscribeOutreachAccountsChanged(listener: () => void): () => void {
  const handler = () => listener();
  appEventEmitter.on(OUTREACH_ACCOUNTS_CHANGED, handler);
  return () => appEventEmitter.off(OUTREACH_ACCOUNTS_CHANGED, handler);
}

/** Changes when a mailbox is added, removed or changes its status. */
export const fingerprintAccounts = (accounts: readonly OutreachEmailAccount[]): string =>
  accounts
    .map(({ id, status }) => `${id}:${status?.toUpperCase() ?? ''}`)
    .toSorted()
    .join('|');
