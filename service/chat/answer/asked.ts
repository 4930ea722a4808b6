import { freeChecks } from '../../background-check/quota';
import type { Call } from '../../core/call';
import type { ChatRecord, StoredMessage } from '../records';
import type { Asked, Choice } from '../scripts/script';

/** What a script may know of the user's question. */
export function askedBy(
  { world, me }: Call,
  chat: ChatRecord,
  question: Pick<StoredMessage, 'message' | 'quotes'> | undefined,
): Asked {
  const now = world.time();
  const remembered = (approve: string | null, reject: string | null): Choice | undefined =>
    approve && approve > now ? 'approve' : reject && reject > now ? 'reject' : undefined;
  return {
    text: question?.message ?? '',
    user_id: me,
    time: now,
    quotes: question?.quotes ?? [],
    newId: (kind) => world.nextId(kind),
    freeChecks: freeChecks(world, me).remaining,
    remembered: {
      checks: remembered(chat.background_check_auto_approve_before, chat.background_check_auto_reject_before),
      contacts: remembered(chat.contacts_auto_approve_before, chat.contacts_auto_reject_before),
    },
  };
}
