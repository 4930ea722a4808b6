import { freeChecks } from '../../background-check/quota';
import type { World } from '../../core/world';
import { canPay, spendablePoints } from '../../credit/ledger';
import { hasKnowledgeBase } from '../../knowledge-base/base';
import { companiesOf } from '../../prospects/seed';
import { tradeOf } from '../../trade/trade';
import { messagesOf } from '../message-store';
import type { ChatRecord, StoredMessage } from '../records';
import type { Asked, Choice } from '../scripts/script';

interface Shown {
  card?: { id: number; title: string };
  company_basic?: { display_name: string };
  company_name?: string;
}

/** The last result of a kind that the chat has shown. */
function lastShown<T>(history: StoredMessage[], read: (action: Shown) => T | undefined): T | undefined {
  for (const { actions = [] } of history.toReversed()) {
    for (const text of actions) {
      const found = read(JSON.parse(text) as Shown);
      if (found !== undefined) return found;
    }
  }
  return undefined;
}

/** What a script may know of the user's question. */
export function askedBy(
  world: World,
  chat: ChatRecord,
  question: Pick<StoredMessage, 'message' | 'quotes'> | undefined,
): Asked {
  const now = world.time();
  const history = messagesOf(world, chat.id);
  const about =
    lastShown(history, (action) => action.company_basic?.display_name ?? action.company_name) ??
    chat.company_name;
  const card = lastShown(history, (action) => action.card);
  const mine = companiesOf(world, chat.user_id);
  const quoted = mine.filter(({ id }) =>
    question?.quotes?.some((quote) => quote.type === 'company_basic' && quote.id === id),
  );
  const remembered = (approve: string | null, reject: string | null): Choice | undefined =>
    approve && approve > now ? 'approve' : reject && reject > now ? 'reject' : undefined;
  return {
    text: question?.message ?? '',
    user_id: chat.user_id,
    time: now,
    trade: tradeOf(world, chat.user_id),
    quotes: question?.quotes ?? [],
    ...(about ? { about } : {}),
    ...(card ? { card } : {}),
    find: (name) => mine.find((company) => company.display_name === name),
    // Whoever quotes companies means these, else the list that was shown last.
    listed: quoted.length
      ? quoted
      : card
        ? mine.filter((company) => company.chat_card_ids.includes(card.id))
        : [],
    newId: (kind) => world.nextId(kind),
    points: canPay(world, chat.user_id, Infinity) ? Infinity : spendablePoints(world, chat.user_id),
    freeChecks: freeChecks(world, chat.user_id).remaining,
    hasProfile: hasKnowledgeBase(world, chat.user_id),
    remembered: {
      checks: remembered(chat.background_check_auto_approve_before, chat.background_check_auto_reject_before),
      contacts: remembered(chat.contacts_auto_approve_before, chat.contacts_auto_reject_before),
    },
  };
}
