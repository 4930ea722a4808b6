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

const BOUND = '已绑定账号';
/** What stands in the field while no row is known: an account that was bound is not called unset before the list is there. */
export const placeholderFor = (
  chosenId: number | null,
  options: readonly OutreachAccountOption[],
  choose: string,
): string => (chosenId !== null && !options.length ? BOUND : choose);
/** The same for who may only look. A colleague's account is in nobody else's list. */
export const boundTo = (chosenId: number | null): string => (chosenId === null ? '—' : BOUND);

/** Whether a row can be chosen, and who holds the account already. */
export function resolveOptionAvailability(option: OutreachAccountOption) {
  const occupiedBy = option.occupiedByAgentName?.trim() ?? '';
  return { available: isUsableAccount(option) && !occupiedBy, occupiedBy };
}
