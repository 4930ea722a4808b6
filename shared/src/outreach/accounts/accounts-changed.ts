import { appEventEmitter } from '@/platform/events';
import { OUTREACH_ACCOUNTS_CHANGED } from '../events';
import type { OutreachEmailAccount } from '../model/mailbox';

export const triggerOutreachAccountsChanged = (): void => appEventEmitter.emit(OUTREACH_ACCOUNTS_CHANGED);

/** Every open form reads its accounts again. */
export function subscribeOutreachAccountsChanged(listener: () => void): () => void {
  const own = () => listener();
  appEventEmitter.on(OUTREACH_ACCOUNTS_CHANGED, own);
  return () => appEventEmitter.off(OUTREACH_ACCOUNTS_CHANGED, own);
}

/** Another one: mailboxes came, went, or changed their state. */
export const fingerprintOf = (accounts: readonly OutreachEmailAccount[]): string =>
  accounts
    .map(({ id, status }) => `${id}:${status?.toUpperCase() ?? ''}`)
    .toSorted()
    .join('|');
