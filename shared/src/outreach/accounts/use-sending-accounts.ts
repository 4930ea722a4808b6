import { useCallback, useEffect } from 'react';
import { loadedData, useReading, type Reading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { listLinkedInAccounts, listOutreachEmailAccounts } from '../calls/accounts';
import type { OutreachEmailAccount, OutreachLinkedInAccount } from '../model/mailbox';
import { subscribeOutreachAccountsChanged } from './accounts-changed';
import { useMailboxVerification } from './use-mailbox-verification';

const WITH_DISCONNECTED = { includeDisconnected: true };

/** All mailboxes, including disconnected ones that mails were sent from. */
export const useMailboxes = () =>
  useReading(['outreach', 'mailboxes'], () => listOutreachEmailAccounts(WITH_DISCONNECTED));

/**
 * The accounts that a form offers. Reloads when one is connected, verified or lost, and keeps the data if that fails.
 * While `data` is undefined, the accounts' status is unknown.
 */
export function useSendingAccounts(): {
  mailboxes: Reading<OutreachEmailAccount[]>;
  linkedIn: Reading<OutreachLinkedInAccount[]>;
} {
  const mailboxes = useMailboxes();
  const linkedIn = useReading(['outreach', 'linkedin accounts'], () =>
    listLinkedInAccounts(WITH_DISCONNECTED),
  );
  const { retry: reloadMailboxes } = mailboxes;
  const { retry: reloadLinkedIn } = linkedIn;
  // Verification must also finish after the user has left the settings, where mailboxes are connected.
  useMailboxVerification(loadedData(mailboxes), reloadMailboxes);
  const reload = useCallback(
    () => void Promise.all([reloadMailboxes(), reloadLinkedIn()]),
    [reloadMailboxes, reloadLinkedIn],
  );
  useEffect(() => subscribeOutreachAccountsChanged(reload), [reload]);
  // An account may have been connected on another device.
  useOnReturn(reload);
  return { mailboxes, linkedIn };
}
