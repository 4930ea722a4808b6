import { freeChecks } from '../../background-check/quota';
import type { World } from '../../core/world';
import { canAfford, spendablePoints } from '../../credit/ledger';
import { hasKnowledgeBase } from '../../knowledge-base/knowledge-base';
import { companiesOf } from '../../prospects/seed';
import { tradeOf } from '../../trade/trade';
import { messagesOf } from '../message-store';
import type { ChatRecord, StoredMessage } from '../records';
import type { ScriptInput, RememberedChoice } from '../scripts/script';

interface ShownAction {
  card?: { id: number; title: string };
  company_basic?: { display_name: string };
  company_name?: string;
}

/** Finds the latest action in the chat for which `read` returns a value. */
function findLatestAction<T>(
  history: StoredMessage[],
  read: (action: ShownAction) => T | undefined,
): T | undefined {
  for (const { actions = [] } of history.toReversed()) {
    for (const text of actions) {
      const result = read(JSON.parse(text) as ShownAction);
      if (result !== undefined) return result;
    }
  }
  return undefined;
}

/**
 * Collects what a script may use: the question, the chat's earlier results, and the user's trade and balance.
 */
export function scriptInput(
  world: World,
  chat: ChatRecord,
  question: Pick<StoredMessage, 'message' | 'quotes'> | undefined,
): ScriptInput {
  const current = world.time();
  const history = messagesOf(world, chat.id);
  const lastCompany =
    findLatestAction(history, (action) => action.company_basic?.display_name ?? action.company_name) ??
    chat.company_name;
  const card = findLatestAction(history, (action) => action.card);
  const mine = companiesOf(world, chat.user_id);
  const quoted = mine.filter(({ id }) =>
    question?.quotes?.some((quote) => quote.type === 'company_basic' && quote.id === id),
  );
  const choiceUntil = (approve: string | null, reject: string | null): RememberedChoice | undefined =>
    approve && approve > current ? 'approve' : reject && reject > current ? 'reject' : undefined;
  return {
    text: question?.message ?? '',
    user_id: chat.user_id,
    time: current,
    trade: tradeOf(world, chat.user_id),
    quotes: question?.quotes ?? [],
    ...(lastCompany ? { lastCompany } : {}),
    ...(card ? { card } : {}),
    find: (name) => mine.find((company) => company.display_name === name),
    // Quoted companies take precedence over the list that was shown last.
    companies: quoted.length
      ? quoted
      : card
        ? mine.filter((company) => company.chat_card_ids.includes(card.id))
        : [],
    newId: (kind) => world.nextId(kind),
    points: canAfford(world, chat.user_id, Infinity) ? Infinity : spendablePoints(world, chat.user_id),
    freeChecks: freeChecks(world, chat.user_id).remaining,
    hasProfile: hasKnowledgeBase(world, chat.user_id),
    rememberedChoices: {
      checks: choiceUntil(
        chat.background_check_auto_approve_before,
        chat.background_check_auto_reject_before,
      ),
      contacts: choiceUntil(chat.contacts_auto_approve_before, chat.contacts_auto_reject_before),
    },
  };
}
