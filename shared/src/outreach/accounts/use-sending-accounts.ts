import { useCallback, useEffect } from 'react';
import { useReading, type Reading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { listLinkedInAccounts, listOutreachEmailAccounts } from '../calls/accounts';
import type { OutreachEmailAccount, OutreachLinkedInAccount } from '../model/mailbox';
import { subscribeOutreachAccountsChanged } from './accounts-changed';
import { useVerification } from './use-verification';

const ALL = { includeDisconnected: true };

/** The mailboxes that mails are or were sent from. */
export const useMailboxes = () => useReading(['outreach', 'mailboxes'], () => listOutreachEmailAccounts(ALL));

/**
 * The accounts that a form can choose from, read again whenever one is connected, verified or lost. What is known stays when
 * that fails; without `data` nobody knows whether an account works.
 */
export function useSendingAccounts(): {
  mailboxes: Reading<OutreachEmailAccount[]>;
  linkedIn: Reading<OutreachLinkedInAccount[]>;
} {
  const mailboxes = useMailboxes();
  const linkedIn = useReading(['outreach', 'linkedin accounts'], () => listLinkedInAccounts(ALL));
  const { retry: readMailboxes } = mailboxes;
  const { retry: readLinkedIn } = linkedIn;
  // Whoever has connected one rarely waits in the settings until it can be chosen.
  useVerification(mailboxes.data, readMailboxes);
  const look = useCallback(
    () => void Promise.all([readMailboxes(), readLinkedIn()]),
    [readMailboxes, readLinkedIn],
  );
  useEffect(() => subscribeOutreachAccountsChanged(look), [look]);
  // One may have been connected on another device.
  useOnReturn(look);
  return { mailboxes, linkedIn };
}
