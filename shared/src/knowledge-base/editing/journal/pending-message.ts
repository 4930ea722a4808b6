import type { EditEvent } from './frames';
import type { EditJournal } from './journal';
import { messageTextOf, seqOf } from './read-event';

/**
 * Removes the pending message once the log contains it. The text is identical; an older message can have the same text.
 */
export function withoutConfirmedMessage(journal: EditJournal, event: EditEvent): EditJournal {
  const { pendingUser: pending } = journal;
  const isCopy =
    pending &&
    event.type === 'user/message' &&
    seqOf(event) > pending.after &&
    messageTextOf(event) === pending.text;
  return isCopy ? { ...journal, pendingUser: null } : journal;
}
