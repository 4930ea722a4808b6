import { ACCOUNTS } from '../account/seed';
import { defineData, type World } from '../core';
import type { MailAccount } from './records';

export const mailAccounts = defineData('mail-accounts', ({ ago }): MailAccount[] => {
  const account = (id: number, email: string, more: Partial<MailAccount> = {}): MailAccount => ({
    id,
    user_id: ACCOUNTS.complete.user_id,
    email,
    bound_at: ago(0),
    ...more,
  });
  return [
    account(1, 'lin@lanche.example'),
    account(2, 'archive@lanche.example', { trouble: 'folders' }),
    account(3, 'old-sales@lanche.example', { trouble: 'login' }),
  ];
});

/** Adds a mailbox to those that the user reads, unless it is one of them. */
export function addMailAccount(
  world: World,
  user_id: string,
  email: string,
  options: Pick<MailAccount, 'is_for_outreach'> = {},
): MailAccount {
  const accounts = world.get(mailAccounts);
  const existing = accounts.find((account) => account.user_id === user_id && account.email === email);
  if (existing) return existing;
  const account = { id: world.nextId('mail-account'), user_id, email, bound_at: world.time(), ...options };
  accounts.push(account);
  return account;
}
