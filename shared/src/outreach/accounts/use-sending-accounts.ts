import { useCallback, useEffect } from 'react';
import { loadedData, useReading, type Reading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { listLinkedInAccounts, listOutreachEmailAccounts } from '../calls/accounts';
import type { OutreachEmailAccount, OutreachLinkedInAccount } from '../model/mailbox';
import { subscribeOutreachAccountsChanged } from './accounts-changed';
import { useMailboxVerification } from './use-mailbox-verification';

const WITH_DISCONNECTED = { includeDisconnected: true };

/** All mailboxes. Disconnected ones are included, because mails were sent from them, and assistants may still have them. */
export const useMailboxes = () =>
  useReading(['outreach', 'mailboxes'], () => listOutreachEmailAccounts(WITH_DISCONNECTED));

/** The accounts that a form offers. Reloads when one is connected, verified or lost. */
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
  // The user may leave the settings, where mailboxes are connected, before a new one is verified.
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
