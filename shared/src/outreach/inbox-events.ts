import { trimmedText } from '@/platform/text-of';
import type { PoolEntry } from './detail-url';

/** What happened to an outreach assistant, as the user's inbox names it. */
interface InboxEvent {
  /** Waits for the user's decision. */
  needsApproval?: true;
  /** The assistant's pool has changed. */
  changesPool?: true;
  /** Which customers of the pool it is about: those with this advice, or the one company that it names. */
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
/** A sending mailbox needs the user, not an assistant. */
export const isInboxProfileAccountsEvent = (key: Key): boolean => key?.trim() === 'account_unavailable';
/** News of the service itself. */
export const isInboxGeneralCategory = (category: Key): boolean => category?.trim() === 'general';

interface InboxPayload {
  company_name?: unknown;
}
const readInboxCompanyName = (payload: InboxPayload | null | undefined): string | null =>
  trimmedText(payload?.company_name) || null;

/** The customers of the pool that an event is about; null for all of them. */
export function resolveInboxPoolEntryQuery(
  key: Key,
  payload: InboxPayload | null | undefined,
): PoolEntry | null {
  const { about } = eventOf(key);
  if (about !== 'company') return about ? { adviceStates: about } : null;
  const companyName = readInboxCompanyName(payload);
  return companyName ? { companyName } : null;
}
