import { useCallback } from 'react';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { refreshOutreachEmailAccountStatus } from '../calls/accounts';
import type { OutreachEmailAccount } from '../model/mailbox';

const CHECK_EVERY_MS = 5000;

/** Has mailboxes that are being verified looked at, and reads them again, until each of them works or has failed. */
export function useVerification(
  accounts: readonly OutreachEmailAccount[] | undefined,
  readAgain: () => Promise<unknown>,
): void {
  const waiting = (accounts ?? [])
    .filter(({ status }) => status === 'PENDING')
    .map(({ id }) => id)
    .join();
  const look = useCallback(async () => {
    await Promise.all(waiting.split(',').map(Number).map(refreshOutreachEmailAccountStatus));
    await readAgain();
  }, [waiting, readAgain]);
  useRepeatedly(look, waiting ? CHECK_EVERY_MS : null);
}
