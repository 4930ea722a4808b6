import { agentOfChat } from '../../agents/runs';
import { searchOfAgent } from '../../agents/search-of-agent';
import { freeChecks } from '../../background-check/quota';
import { newestBy, type World } from '../../core';
import { affordablePoints } from '../../credit/ledger';
import { membershipOf } from '../../credit/membership';
import { hasKnowledgeBase } from '../../knowledge-base/knowledge-base';
import { countOf, positionOf } from '../../edit-requests/read-request';
import { mails, withoutFuture } from '../../outreach/mails/mails';
import { countMails, personalReplies } from '../../outreach/mails/status';
import { revisionsFor } from '../../outreach/pool/revise-plan';
import { quotedMailsIn, REPLY_HEADING } from '../../outreach/texts/quoted-mail';
import { countryName, placeTest } from '../../prospects/markets';
import { namesFor, translateMail } from '../../outreach/texts/translate';
import type { ProspectCompany } from '../../prospects/records';
import { companiesOf } from '../../prospects/seed';
import { companyNamedIn } from '../../prospects/topic';
import { readEnglishQuestion } from '../../trade/english-names';
import { RECEIVED_MAIL, TELLS, withStatedFacts } from '../../trade/company-facts';
import { isLatin } from '../../trade/goods';
import { tradeOf } from '../../trade/trade';
import { messagesOf } from '../message-store';
import type { ChatRecord, StoredMessage } from '../records';
import { isChoice, meaningsOf } from '../scripts/choose';
import { isReadyMail, isRemark } from '../scripts/answer-question';
import { readFormOfMail } from '../scripts/ready-mail';
import { readFollowUp } from '../scripts/follow-up';
import { INTRODUCTION, QUESTION, tellsNames } from '../scripts/evidence';
import { countNames, sortByImports } from '../scripts/company';
import { ASK_FOR_GOODS, marketsIn } from '../scripts/search';
import type { ScriptInput } from '../scripts/script';
import { FOUND_COMPANIES, isWish, understand } from '../scripts/understand';
import { says, wordingOf } from '../scripts/wordings';
import { answerTexts, enteredIn } from './interrupts';

/** A result card of an answer; messages store each as JSON. */
interface StoredAction {
  card?: { id: number; title: string };
  company_basic?: { display_name: string };
  company_name?: string;
}

const COMPANY = /^公司：(.+)$/m;

/** Finds the latest action in the chat for which `read` returns a value. */
function findLatestAction<T>(
  history: StoredMessage[],
  read: (action: StoredAction) => T | undefined,
): T | undefined {
  for (const { actions = [], status } of history.toReversed()) {
    // Some answers name their company only in their steps.
    const company_name = COMPANY.exec(status ?? '')?.[1];
    for (const text of [...actions, JSON.stringify({ company_name })]) {
      const result = read(JSON.parse(text) as StoredAction);
      if (result !== undefined) return result;
    }
  }
  return undefined;
}

/** What the user has selected or typed in answer to the questions of a message, the latest first. */
const answersIn = ({ interrupts = [] }: StoredMessage): string[] =>
  interrupts.toReversed().flatMap((one) => {
    const answer = one?.resume_value;
    if (!one || !answer?.type || isChoice(answer.value) || readFormOfMail(one.approval_id)) return [];
    if (one.approval_scope !== 'ask_user_question' && answer.type !== 'text_input') return [];
    // English names and sentences are stored; "换成法国" changes the request.
    const named = readEnglishQuestion(one.approval_id);
    if (named) return named.name && !isLatin(String(answer.value)) ? String(answer.value) : [];
    const text = answerTexts(one, answer).join('，');
    // The questions of a batch are about buyers; the goods stay the same.
    return answer.type === 'ask_user_batch' ? `○，${text}` : text;
  });
/** The first choice of an answer's question: "buyers" when it offers to find some, "德国" when it asks for a country. */
const firstChoice = (answer?: StoredMessage): string =>
  String(answer?.interrupts?.findLast((one) => one?.allow_text_input)?.options?.[0]?.value ?? '');
const ABOUT_SEARCHES = new Set<string | undefined>(['buyers', 'ask', INTRODUCTION]);
/** What the user has said about searches, the latest first. */
const requestsIn = (messages: readonly StoredMessage[]): string[] =>
  messages
    .flatMap((message, at) => {
      const answer = messages[at + 1];
      const isAbout =
        ABOUT_SEARCHES.has(understand(message.message).meanings[0]) || firstChoice(answer) === 'buyers';
      return message.type === 'USER' && isAbout
        ? [withCommas(message.message), ...(answer ? answersIn(answer).toReversed() : [])]
        : [];
    })
    .toReversed();

/** The companies that a text names: in full, by a contact, or by the beginning of their name ("Foxglove" for "Foxglove Supply Inc."). */
function companiesNamedIn(text: string, companies: readonly ProspectCompany[]): ProspectCompany[] {
  const inFull = companies.filter(({ display_name: name }) => name.length > 2 && text.includes(name));
  if (inFull.length) return inFull;
  const name = companyNamedIn(text);
  // A longer name is that of another company.
  const names = name?.includes(' ') ? [name] : (text.match(/\p{Script=Latin}{4,}/gu) ?? []);
  const called = companies.filter(
    ({ display_name, key_contact }) =>
      names.some((one) => display_name.startsWith(`${one} `)) ||
      key_contact.some((person) => person.name.includes(' ') && text.includes(person.name)),
  );
  return name?.includes(' ') && called.length > 1 ? [] : called.slice(0, 1);
}

/** Blanks beside Chinese words, but not those between English ones or in "改成 50 kg" and "单号 4471". */
const BLANKS =
  /(?<=\p{sc=Han})(?<![成为写用上是叫加名给]) +(?!\d)|(?<!\d) +(?=\p{sc=Han})|(?<=\d) +(?=但|不过|怎么|我们|[他她]|客户|[还也都]|包|保|质保|交[货期]|样品|定金|付|起订|可以|能|要|有|不)/gu;
/** Some users type blanks in place of commas. Others type them beside English words: "付款要 OA 60天，我们不做". */
const withCommas = (text: string): string =>
  !/[，。,]/.test(text) && text.split(BLANKS).every((part) => /\p{sc=Han}.{2}|.{2}\p{sc=Han}/u.test(part))
    ? text.replaceAll(BLANKS, '，')
    : text.replaceAll(/(?<=\p{sc=Han}) +(?=\p{sc=Han})/gu, '，');

const namesIn = (text: string): string[] => text.replace(/[：:].*/s, '').match(/[A-Z][a-z]+/g) ?? [];
/** The request for a reply that a text completes with terms, and what was said since. The latest text comes first. */
function replyCompletedBy(typed: string, past: readonly StoredMessage[]): string[] {
  const text = typed.replace(wordingOf('asks buyer'), '');
  const at = past.findLastIndex(({ type }) => type === 'USER');
  const before = past[at]?.message ?? '';
  const answer = past[at + 1]?.message ?? '';
  if (!answer.startsWith(REPLY_HEADING) && (!before || meaningsOf(before)[0] !== 'reply')) return [];
  const [meaning = ''] = understand(text).meanings;
  const isOther =
    isRemark(meaning) || /^(?:reply|plan)$/.test(meaning) ? !says('terms', text) : isWish(meaning);
  if (tellsNames(typed)) return [];
  // The assistant has just asked for the answers in a form.
  const isAsked = past
    .at(-1)
    ?.interrupts?.some(
      (one) => readEnglishQuestion(one?.approval_id)?.work === 'reply' && !one?.resume_value,
    );
  const isAnswer =
    (isAsked && says('terms', text) && !QUESTION.test(text)) ||
    says('corrects name', text) ||
    (says('answer', text) &&
      namesIn(text).every((name) => before.includes(name)) &&
      // Only open questions need English.
      (!/^.?加/.test(text) || /^> .*I will get back/m.test(answer)));
  const isNew = isOther || says('new request', text) || QUESTION.test(text) || companyNamedIn(text);
  if (RECEIVED_MAIL.test(text) || (isNew && !isAnswer)) return [];
  return [before, ...replyCompletedBy(before, past.slice(0, at))];
}

/** The number of earlier messages that tell what a question is about. */
const MAX_FOLLOWED = 12;
/** The last question before a text, in full. What was found since then is a new subject. */
const questionIn = (past: readonly StoredMessage[]): string =>
  past
    .slice(Math.max(past.findLastIndex(({ actions = [] }) => actions.length) + 1, past.length - MAX_FOLLOWED))
    .flatMap((one) => (one.type === 'USER' ? one.message : answersIn(one).toReversed()))
    .reduce((before, text) => {
      const isIdle = isRemark(understand(text).meanings[0] ?? '');
      return readFollowUp(text, before)?.text ?? (isIdle ? before : text);
    }, '');

const PLACE_IN_LIST = wordingOf('place in list');

const firstNameOf = (name: string): string => name.split(' ')[0]!;

/**
 * Collects what a script may use: the question with the user's answers to what the assistant asked back, the chat's earlier
 * results, and the user's trade and balance.
 */
export function scriptInput(
  world: World,
  chat: ChatRecord,
  question: StoredMessage | undefined,
  asked?: StoredMessage,
): ScriptInput {
  const current = world.time();
  const history = messagesOf(world, chat.id);
  const mine = companiesOf(world, chat.user_id);
  const past = question ? history.slice(0, history.indexOf(question)) : history;
  const earlier = past.flatMap(({ type, message }) => (type === 'USER' ? message : [])).toReversed();
  const completed = question ? replyCompletedBy(question.message, past) : [];
  const lastAnswer = past.at(-1);
  const answersSearch =
    (lastAnswer?.message === ASK_FOR_GOODS && understand(question?.message ?? '').introduces) ||
    (marketsIn(firstChoice(lastAnswer)).length > 0 && marketsIn(question?.message ?? '').length > 0);
  // The assistant has asked for names before it writes a mail.
  const form = lastAnswer?.message ? undefined : lastAnswer?.interrupts?.find((one) => !one?.resume_value);
  const work = tellsNames(question?.message ?? '') ? readEnglishQuestion(form?.approval_id)?.work : undefined;
  const enquiryAt = completed.length
    ? past.findLastIndex(({ message }) => message === completed.at(-1))
    : past.length;
  const sinceEnquiry = [...past.slice(enquiryAt), ...(asked ? [asked] : [])];
  // Answers complete and correct the question; the latest counts most.
  const said = [
    ...(asked ? answersIn(asked) : []),
    // All that completes a reply is the user's answer, also "要30%定金".
    (completed.length && !TELLS.test(question!.message.split(/[，。；]/)[0]!) ? '回复：' : '') +
      (question?.message ?? ''),
    ...completed,
    ...earlier.slice(0, Number(answersSearch || work !== undefined)),
  ].map(withCommas);
  const typed = said.join('，');
  const isThere = placeTest(typed);
  const lists = mine
    .filter((one) => !one.deleted_at && isThere?.(one) !== false)
    .flatMap(({ chat_card_ids }) => chat_card_ids);
  // "德国那家" is in the latest list that has German companies.
  const card =
    findLatestAction(history, (action) => (lists.includes(action.card?.id ?? 0) ? action.card : undefined)) ??
    findLatestAction(history, (action) => action.card);
  const text = card ? typed.replaceAll(PLACE_IN_LIST, (_, one = '一', other = one) => `第${other}家`) : typed;
  const positions = (text.match(/(?:倒数)?第.{1,2}家|最后.{0,2}家/g) ?? []).flatMap(
    (words) => positionOf(words, '家') ?? [],
  );
  // Without a list in the chat, the user means the latest one from another.
  const asksForList = understand(text).meanings[0] === FOUND_COMPANIES;
  const listId = card?.id ?? (asksForList ? Math.max(...lists) : 0);
  const listed = mine.filter((company) => company.chat_card_ids.includes(listId));
  const remaining = listed.filter(({ deleted_at }) => !deleted_at);
  // "第二家" is the second one of the table that the user has seen last.
  const table = history
    .map(({ message }) => message.split('\n').map((line) => line.split(' | ')[0]!.slice(2)))
    .findLast((names) => listed.filter((one) => names.includes(one.display_name)).length > 1);
  const rowOf = ({ display_name }: ProspectCompany) => table?.indexOf(display_name) ?? -1;
  const inOrder = sortByImports(listed).toSorted(
    (one, other) => (rowOf(one) + 1 || 999) - (rowOf(other) + 1 || 999),
  );
  // "埃及那家最大的"
  const there = isThere ? remaining.filter(isThere) : [];
  const isFirst = there.length ? /[这那]家|最[大多]/ : /最[大多].{0,3}[家个]|为[^，。]*(?:先|推荐|第一)/;
  const first = /[前头这那].{1,2}[家名的]/.test(text) ? countOf(text, '[家名的]') : undefined;
  if (!positions.length && !first && isFirst.test(text) && !/[几些]/.test(text)) positions.push(0);
  // "德国第二家", but not "第二家在德国吗"
  const isBefore = placeTest(text.replace(/第.{1,2}家.*/s, ''));
  const chosen = positions.flatMap((at) => inOrder.filter((one) => isBefore?.(one) !== false).at(at) ?? []);
  const quoted = mine.filter(({ id }) =>
    question?.quotes?.some((quote) => quote.type === 'company_basic' && quote.id === id),
  );
  const named = companiesNamedIn(text, [...new Set([...listed, ...mine])]);
  const meant = quoted.length ? quoted : named;
  const lastCompany =
    chosen[0]?.display_name ??
    (named.length === 1 ? named[0]?.display_name : undefined) ??
    findLatestAction(history, (action) => action.company_basic?.display_name ?? action.company_name) ??
    chat.company_name;
  const last = mine.find(({ display_name }) => display_name === lastCompany);
  const result = history.findLast(({ actions = [], status = '' }) => actions.length || COMPANY.test(status));
  const wasAboutOne = !result?.actions?.some((action) => action.includes('"card"'));
  const isAboutOne =
    last !== undefined &&
    (/[这那该他她]家|[这那该]个?公司|它(?!们)/.test(text) ||
      // "他们采购是谁", but not "哪些有邮箱"
      (wasAboutOne &&
        /^(?:contacts|analysis|check|customs)$/.test(understand(text).meanings[0]!) &&
        !says('about several', text)));
  const isExcept = says('except', text);
  const selected = [meant, chosen, isAboutOne && !isExcept ? [last] : []].find(({ length }) => length);
  const all = sortByImports(remaining)
    .filter((one) => one !== last || !isExcept)
    .slice(0, first);
  const rememberedChoice = (kind: 'contacts' | 'background_check') =>
    (['approve', 'reject'] as const).find(
      (choice) => (chat[`${kind}_auto_${choice}_before`] ?? '') > current,
    );
  const present = mine.filter(({ deleted_at }) => !deleted_at);
  const [country] = countNames(present.map(({ country_code }) => countryName(country_code)));
  const myMails = world
    .get(mails)
    .filter((mail) => mine.some(({ id }) => id === mail.company_basic_id))
    .map((mail) => withoutFuture(world, mail));
  const { sent, replied } = countMails(myMails);
  const points = affordablePoints(world, chat.user_id);
  const charged = history.findLast(({ total_points }) => Number(total_points))?.points_details ?? [];
  const { member_expire_at: end } = membershipOf(world, chat.user_id);
  const agent = agentOfChat(world, chat);
  const shownMails = history.map(({ message }) => quotedMailsIn(message)).filter(({ length }) => length > 0);
  return {
    text,
    requests: agent ? said : [...said, ...requestsIn(past)],
    previous: questionIn(past),
    ...(agent ? { agentSearch: searchOfAgent(agent) } : {}),
    user_id: chat.user_id,
    time: current,
    trade: withStatedFacts(tradeOf(world, chat.user_id), text),
    quotes: question?.quotes ?? [],
    ...(lastCompany ? { lastCompany } : {}),
    ...(card ? { lastList: card } : {}),
    lastMails: shownMails.at(-1) ?? [],
    earlierMails: shownMails.at(-2),
    wishes: earlier
      .filter((one) => {
        const [meaning = ''] = understand(one, true).meanings;
        return /^(?:plan|reply|mail)$/.test(meaning) || isReadyMail(meaning);
      })
      .join('\n'),
    askedInEnglish: history.flatMap((message) =>
      (message.interrupts ?? [])
        .flatMap((one) => one?.questions?.map(({ id }) => String(id)) ?? [])
        // The next buyer's questions have other answers.
        .filter((id) => !id.includes('怎么答？') || sinceEnquiry.some((one) => one.id === message.id)),
    ),
    told: Object.fromEntries(
      sinceEnquiry
        .flatMap(({ interrupts = [] }) => interrupts.flatMap((one) => one?.resume_value ?? []))
        .flatMap((answer) => (answer.type === 'ask_user_batch' ? Object.entries(enteredIn(answer)) : [])),
    ),
    completes: answersSearch ? 'buyers' : completed.length ? 'reply' : work,
    offered: lastAnswer?.interrupts?.find(
      (one) => !one?.resume_value && one?.options?.[0]?.value === 'buyers',
    ),
    followsReply: Boolean(past.at(-1)?.message.startsWith(REPLY_HEADING)),
    revisePlans: (request) => revisionsFor(world, request),
    translate: (mail) => translateMail(mail, namesFor(world, chat.user_id)),
    findCompany: (name) =>
      mine.find(({ display_name }) => display_name === name) ??
      (name === companyNamedIn(text) ? named[0] : undefined),
    hasRecords: (company) =>
      past.some(({ actions = [] }) => actions.some((one) => one.includes(`"company_name":"${company}"`))),
    findReply: (company) => {
      const received = myMails
        .flatMap((mail) => personalReplies([mail]).map((reply) => ({ ...reply, mail })))
        .toSorted(newestBy('at'));
      const latest =
        received.find(({ mail }) => text.includes(firstNameOf(mail.contact_name))) ??
        received.find(({ mail }) => !company || mail.company_basic_id === company.id);
      const sender = mine.find(({ id }) => id === latest?.mail.company_basic_id);
      if (!latest || !sender) return undefined;
      return { company: sender.display_name, person: latest.mail.contact_name, text: latest.text };
    },
    hasAnswered: (person) =>
      past
        .slice(0, enquiryAt)
        .some(({ message }) => message.startsWith(`${REPLY_HEADING}\n\n> Hi ${firstNameOf(person)},`)),
    companies: selected ?? (there.length ? all.filter((one) => there.includes(one)) : all),
    listed: selected ?? all,
    newId: (kind, name) => (name ? world.idOfName(kind, `${chat.user_id} ${name}`) : world.nextId(kind)),
    figures: {
      扣费:
        charged.map((one) => `刚才扣了 **${Math.abs(one.points)}** 小鱼干，用在“${one.title}”。`).join('') +
        (Number.isFinite(points) ? `现在还剩 **${points}** 小鱼干。` : ''),
      名单: `名单里现在有 **${present.length}** 家公司${country ? `，${country.name}的最多（${country.count} 家）` : ''}。`,
      发信: `触达助手一共发了 **${sent}** 封信，**${replied}** 封有回复。`,
      会员到期: end ? `你的会员到 **${end.slice(0, 10)}**。` : '你现在没有会员。',
    },
    points,
    freeChecks: freeChecks(world, chat.user_id).remaining,
    hasKnowledgeBase: hasKnowledgeBase(world, chat.user_id),
    rememberedChoices: {
      checks: rememberedChoice('background_check'),
      contacts: rememberedChoice('contacts'),
    },
  };
}
