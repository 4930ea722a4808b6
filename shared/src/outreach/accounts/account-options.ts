import type { OutreachEmailAccount, OutreachLinkedInAccount } from '../model/mailbox';
import type { OutreachAccountOption } from './props';

/** The status in upper case; empty if there is none. */
const statusOf = (status = ''): string => status.trim().toUpperCase();
export const isUsableAccount = ({ status }: { status?: string }): boolean => statusOf(status) === 'OK';

export const toMailboxOption = ({
  id,
  status,
  email_address,
}: OutreachEmailAccount): OutreachAccountOption => ({
  id,
  status: statusOf(status),
  label: email_address?.trim() || `邮箱 #${id}`,
});
export const toLinkedInOption = (account: OutreachLinkedInAccount): OutreachAccountOption => ({
  id: account.id,
  status: statusOf(account.status),
  label: account.display_name?.trim() || account.linkedin_public_id?.trim() || `LinkedIn #${account.id}`,
  occupiedByAgentName: account.bound_agent?.name ?? null,
});

const BOUND_ACCOUNT_TEXT = '已绑定账号';
/** The select's placeholder. Before the options are loaded, a bound account must not look unset. */
export const resolveAccountPlaceholder = (
  chosenId: number | null,
  options: readonly OutreachAccountOption[],
  emptyPlaceholder: string,
): string => (chosenId !== null && !options.length ? BOUND_ACCOUNT_TEXT : emptyPlaceholder);
/** The text for read-only forms: a colleague's account is missing in the user's own list. */
export const formatReadOnlyAccount = (chosenId: number | null): string =>
  chosenId === null ? '—' : BOUND_ACCOUNT_TEXT;

/** Whether an option can be selected, and the assistant that already uses it. */
export function resolveOptionAvailability(option: OutreachAccountOption) {
  const occupiedBy = option.occupiedByAgentName?.trim() ?? '';
  return { available: isUsableAccount(option) && !occupiedBy, occupiedBy };
}
