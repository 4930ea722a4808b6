/*
 * Filters and sorts credit notices into a new array, leaving the caller's list untouched; equal or
 * unparsable creation times fall back to the id.
 */
import type { NotifyMessage } from './types';

const RENDERABLE_CREDIT_NOTIFY_TYPES: readonly string[] = [
  'inviter',
  'invitee',
  'subscription',
  'free',
  'questionnaire',
];

/** The points notices that the sidebar shows, oldest first. */
export const selectSidebarNotifyMessages = (messages: readonly NotifyMessage[]): NotifyMessage[] =>
  messages
    .filter(({ type }) => RENDERABLE_CREDIT_NOTIFY_TYPES.includes(type))
    .toSorted((one, other) => Date.parse(one.created_at) - Date.parse(other.created_at) || one.id - other.id);
