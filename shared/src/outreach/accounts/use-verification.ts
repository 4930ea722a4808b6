import { useEffect } from 'react';
import { refreshOutreachEmailAccountStatus } from '../calls/accounts';
import type { OutreachEmailAccount } from '../model/mailbox';

const CHECK_EVERY_MS = 5000;

/** Has mailboxes that are being verified looked at, and reads them again, until each of them works or has failed. */
export function useVerification(
  accounts: readonly OutreachEmailAccount[] | undefined,
  readAgain: () => unknown,
): void {
  const waiting = (accounts ?? []).filter(({ status }) => status === 'PENDING').map(({ id }) => id);
  const waitingKey = waiting.join();
  useEffect(() => {
    if (!waitingKey) return;
    const ids = waitingKey.split(',').map(Number);
    const timer = setInterval(() => {
      void Promise.all(ids.map(refreshOutreachEmailAccountStatus)).then(readAgain);
    }, CHECK_EVERY_MS);
    return () => clearInterval(timer);
  }, [waitingKey, readAgain]);
}
