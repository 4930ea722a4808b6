import { agentOfChat } from '../../agents/runs';
import { searchOfAgent } from '../../agents/search-of-agent';
import { freeChecks } from '../../background-check/quota';
import { newestBy, type World } from '../../core';
import { affordablePoints } from '../../credit/ledger';
import { mails, withoutFuture } from '../../outreach/mails/mails';
import { personalReplies } from '../../outreach/mails/status';
import { quotedMailsIn } from '../../outreach/texts/mail-parts';
import type { ProspectCompany } from '../../prospects/records';
import { companiesOf } from '../../prospects/seed';
import { companiesMeantIn, companyNamedIn, inventTopic } from '../../prospects/topic';
import { tradeOf } from '../../trade/trade';
import { messagesOf } from '../message-store';
import type { ChatRecord, StoredMessage } from '../records';
import { sortByImports } from '../work/company-facts';
import { INTRODUCTION } from '../work/introduce';
import type { ScriptInput } from '../work/script';

/** A result card of an answer; messages store each as JSON. */
interface StoredAction {
  card?: { id: number; title: string };
  company_basic?: { display_name: string };
  company_name?: string;
}
const actionsOf = ({ actions = [] }: StoredMessage) =>
  actions.map((text) => JSON.parse(text) as StoredAction);

/** The latest mail that one of these companies has sent to the user until then; if a text names the sender, his. */
function findReceived(
  world: World,
  companies: readonly ProspectCompany[],
  text: string,
  until: string,
): ScriptInput['received'] {
  const sent = world.get(mails).filter((mail) => companies.some(({ id }) => id === mail.company_basic_id));
  const replies = sent
    .flatMap((mail) => personalReplies([withoutFuture(world, mail)]).map((reply) => ({ ...reply, mail })))
    .filter(({ at }) => at <= until)
    .toSorted(newestBy('at'));
  const isNamed = ({ mail }: (typeof replies)[number]) =>
    mail.contact_name.split(' ').some((name) => name.length > 2 && text.includes(name));
  const latest = replies.find(isNamed) ?? replies[0];
  const sender = companies.find(({ id }) => id === latest?.mail.company_basic_id);
  return latest && sender
    ? {
        company: sender.display_name,
        person: latest.mail.contact_name,
        email: latest.mail.contact_email,
        subject: latest.mail.subject,
        text: latest.text,
      }
    : undefined;
}

/** Collects what a script may use: the question after the user's `answers`, the chat's earlier results, and the user's trade and balance. */
export function scriptInput(
  world: World,
  chat: ChatRecord,
  question: StoredMessage | undefined,
  answers: readonly string[] = [],
): ScriptInput {
  const { user_id } = chat;
  const time = world.time();
  const said = [...answers, question?.message ?? ''];
  const text = said.join('，');
  const trade = tradeOf(world, user_id);
  const history = messagesOf(world, chat.id).toReversed();
  const mine = companiesOf(world, user_id);
  const find = (name?: string) => mine.find(({ display_name }) => display_name === name);
  const companyCalled = (name: string): ProspectCompany =>
    find(name) ??
    inventTopic(name, trade.goods[0], world.idOfName('company', `${user_id} ${name}`), user_id, time).company;

  const card = history.flatMap(actionsOf).find((action) => action.card)?.card;
  const listed = sortByImports(
    mine.filter((one) => card && one.chat_card_ids.includes(card.id) && !one.deleted_at),
  );
  const quoted = mine.filter(({ id }) =>
    question?.quotes?.some((quote) => quote.type === 'company_basic' && quote.id === id),
  );
  const inFull = mine.filter(({ display_name: name }) => name.length > 2 && text.includes(name));
  const name = companyNamedIn(text);
  const exact = quoted.length ? quoted : inFull;
  const named = exact.length ? exact : name ? [companyCalled(name)] : [];
  // The last result was a list or a single company.
  const result = history.map(actionsOf).find(({ length }) => length);
  const last =
    result?.map((one) => one.company_basic?.display_name ?? one.company_name).find(Boolean) ??
    chat.company_name;
  const shown = result?.some((action) => action.card) ? listed : last ? [companyCalled(last)] : listed;

  const buyers = [exact, companiesMeantIn(text, mine), named].find(({ length }) => length) ?? mine;

  const agent = agentOfChat(world, chat);
  const remembered = (kind: 'contacts' | 'background_check') =>
    (['approve', 'reject'] as const).find((choice) => (chat[`${kind}_auto_${choice}_before`] ?? '') > time);
  return {
    said,
    text,
    user_id,
    time,
    trade,
    companies: named.length ? named : shown,
    quotes: question?.quotes ?? [],
    list: card && { ...card, companies: listed },
    mails: history.map(({ message }) => quotedMailsIn(message)).find(({ length }) => length),
    // A later mail must not replace the one that the user is answering.
    received: findReceived(world, buyers, text, question?.created_at ?? time),
    isIntroduced: history.some(({ message }) => message.startsWith(INTRODUCTION)),
    isOutreach: chat.agent_type === 'linkedin_outreach',
    agentSearch: agent && searchOfAgent(agent),
    points: affordablePoints(world, user_id),
    freeChecks: freeChecks(world, user_id).remaining,
    rememberedChoices: { checks: remembered('background_check'), contacts: remembered('contacts') },
    findCompany: find,
    newId: (kind) => world.nextId(kind),
  };
}
