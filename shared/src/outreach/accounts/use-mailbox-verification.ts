import { useCallback } from 'react';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { refreshOutreachEmailAccountStatus } from '../calls/accounts';
import type { OutreachEmailAccount } from '../model/mailbox';

const CHECK_INTERVAL_MS = 5000;

/** While mailboxes are being verified, asks the service to check them and reloads the list. */
export function useMailboxVerification(
  accounts: readonly OutreachEmailAccount[] | undefined,
  reload: () => Promise<unknown>,
): void {
  const pendingIds = (accounts ?? [])
    .filter(({ status }) => status === 'PENDING')
    .map(({ id }) => id)
    .join();
  const check = useCallback(async () => {
    await Promise.all(pendingIds.split(',').map(Number).map(refreshOutreachEmailAccountStatus));
    await reload();
  }, [pendingIds, reload]);
  useRepeatedly(check, pendingIds ? CHECK_INTERVAL_MS : null);
}
