import { trimmedText } from '@/platform/read-value';
import type { PoolEntry } from './detail-url';

/** How the client treats an inbox message about an outreach assistant. */
interface InboxEvent {
  /** The user must decide something. */
  needsApproval?: true;
  /** The assistant's pool has changed. */
  changesPool?: true;
  /** The customers that the message concerns: those with this advice state, or the company named in its payload. */
  about?: 'handoff' | 'new_in_pool' | 'company';
}

const EVENTS = new Map<string, InboxEvent>([
  ['handoff', { needsApproval: true, changesPool: true, about: 'handoff' }],
  ['pool_fill', { changesPool: true, about: 'new_in_pool' }],
  ['plan_confirmation', { needsApproval: true }],
  ['step_approval', { needsApproval: true, changesPool: true, about: 'company' }],
  ['invite_accepted', { changesPool: true, about: 'company' }],
  ['mail_reply', { changesPool: true, about: 'company' }],
  ['plan_failure', { needsApproval: true, changesPool: true, about: 'company' }],
]);
type Key = string | null | undefined;
const eventOf = (key: Key): InboxEvent => EVENTS.get(key?.trim() ?? '') ?? {};

export const isInboxApprovalEvent = (key: Key): boolean => eventOf(key).needsApproval === true;
export const isInboxPoolRefreshEvent = (key: Key): boolean => eventOf(key).changesPool === true;
/** The message concerns a sending mailbox, which is managed in the user's profile. */
export const isInboxProfileAccountsEvent = (key: Key): boolean => key?.trim() === 'account_unavailable';
/** Announcements of the service. */
export const isInboxGeneralCategory = (category: Key): boolean => category?.trim() === 'general';

interface InboxPayload {
  company_name?: unknown;
}
const readInboxCompanyName = (payload: InboxPayload | null | undefined): string | null =>
  trimmedText(payload?.company_name) || null;

/** The pool filter for a message; null shows all customers. */
export function resolveInboxPoolEntryQuery(
  key: Key,
  payload: InboxPayload | null | undefined,
): PoolEntry | null {
  const { about } = eventOf(key);
  if (about !== 'company') return about ? { adviceStates: about } : null;
  const companyName = readInboxCompanyName(payload);
  return companyName ? { companyName } : null;
}
