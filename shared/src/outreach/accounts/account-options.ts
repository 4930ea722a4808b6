import type { OutreachEmailAccount, OutreachLinkedInAccount } from '../model/mailbox';
import type { OutreachAccountOption } from './props';

export const supportBadge = (status: unknown): string =>
  (typeof status === 'string' ? status : '').trim().toUpperCase();
export const isUsableAccount = ({ status }: { status?: unknown }): boolean => supportBadge(status) === 'OK';

export const toMailboxOption = ({
  id,
  status,
  email_address,
}: OutreachEmailAccount): OutreachAccountOption => ({
  id,
  status: supportBadge(status),
  label: email_address?.trim() || `邮箱 #${id}`,
});
export const toLinkedInOption = (account: OutreachLinkedInAccount): OutreachAccountOption => ({
  id: account.id,
  status: supportBadge(account.status),
  label: account.display_name?.trim() || account.linkedin_public_id?.trim() || `LinkedIn #${account.id}`,
  occupiedByAgentName: account.bound_agent?.name ?? null,
});

/** Whether a row can be chosen, and who holds the account already. */
export function resolveOptionAvailability(option: OutreachAccountOption) {
  const occupant = option.occupiedByAgentName?.trim() ?? '';
  return { available: isUsableAccount(option) && !occupant, occupant };
}
