import { freeChecks } from '../../background-check/quota';
import type { Call } from '../../core/call';
import { messagesOf } from '../message-store';
import type { ChatRecord, StoredMessage } from '../records';
import type { Asked, Choice } from '../scripts/script';

/** The company whose records or analysis were shown last. */
function lastCompany(history: StoredMessage[]): string | undefined {
  for (const { actions = [] } of history.toReversed()) {
    for (const text of actions) {
      const { company_basic, company_name } = JSON.parse(text) as {
        company_basic?: { display_name: string };
        company_name?: string;
      };
      const name = company_basic?.display_name ?? company_name;
      if (name) return name;
    }
  }
  return undefined;
}

/** What a script may know of the user's question. */
export function askedBy(
  { world, me }: Call,
  chat: ChatRecord,
  question: Pick<StoredMessage, 'message' | 'quotes'> | undefined,
): Asked {
  const now = world.time();
  const about = lastCompany(messagesOf(world, chat.id)) ?? chat.company_name;
  const remembered = (approve: string | null, reject: string | null): Choice | undefined =>
    approve && approve > now ? 'approve' : reject && reject > now ? 'reject' : undefined;
  return {
    text: question?.message ?? '',
    user_id: me,
    time: now,
    quotes: question?.quotes ?? [],
    ...(about ? { about } : {}),
    newId: (kind) => world.nextId(kind),
    freeChecks: freeChecks(world, me).remaining,
    remembered: {
      checks: remembered(chat.background_check_auto_approve_before, chat.background_check_auto_reject_before),
      contacts: remembered(chat.contacts_auto_approve_before, chat.contacts_auto_reject_before),
    },
  };
}
