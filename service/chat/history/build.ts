import type { ComposerQuote } from '@/conversation/types';
import { HOUR } from '../../core';
import type { ProspectCompany } from '../../prospects/records';
import { companyNamedIn, inventTopic } from '../../prospects/topic';
import { newGoods } from '../../trade/goods';
import { LAMPS } from '../../trade/trade';
import { applyFrame } from '../answer/apply-frame';
import { storeAnswer } from '../answer/interrupts';
import { Reply } from '../answer/reply';
import type { ChatRecord, FrameData, Outcome, StoredMessage, TimedFrame } from '../records';
import { continueScript } from '../work/answer-text';
import { findBuyers } from '../work/find-buyers';
import type { AnswerScript, ScriptInput } from '../work/script';
import { findWork, workOf } from '../work/works';
import { exchangesOf, type Exchange } from './exchanges';

export interface History {
  messages: StoredMessage[];
  companies: ProspectCompany[];
  reports: NonNullable<Outcome['report']>[];
}

/** Sends each text as a single frame, since past answers are never streamed. */
class PastReply extends Reply {
  protected override write(type: NonNullable<FrameData['type']>, text: string): this {
    return this.wait(text.length * 12).send({ type, mid: this.mid, v: text });
  }
}

const scriptThatSays =
  (text: string): AnswerScript =>
  (reply) => {
    reply.step('理解问题').endSteps().say(text);
    return { intent: ['general'] };
  };

const histories = new WeakMap<ChatRecord, History>();

/** Generates the conversation of a seeded chat, with the companies and reports that other domains' seeds take from it. */
export function historyOf(chat: ChatRecord): History {
  const existing = histories.get(chat);
  if (existing) return existing;
  const exchanges = exchangesOf(chat);
  // Seed ids are below 10000: a hundred for each chat, and a range of its own for the long one.
  let last = exchanges.length > 50 ? 6000 : (chat.id - 100) * 100;
  const history = writeHistory(chat, exchanges, () => (last += 1));
  histories.set(chat, history);
  return history;
}

/** Writes a conversation, spread over one hour. */
export function writeHistory(chat: ChatRecord, exchanges: Exchange[], newId: () => number): History {
  const history: History = { messages: [], companies: [], reports: [] };
  const startedAt = Date.parse(chat.created_at);
  exchanges.forEach((exchange, index) =>
    add(history, chat, exchange, startedAt + (HOUR * (index + 0.5)) / exchanges.length, newId),
  );
  return history;
}

function add(history: History, chat: ChatRecord, exchange: Exchange, begin: number, newId: () => number) {
  const time = new Date(begin).toISOString();
  const { ask, say, answer, count, files = [], updates, script: chosen } = exchange;
  const [found] = exchange.quotesFound ? history.companies : [];
  const quotes: ComposerQuote[] = found
    ? [{ type: 'company_basic', id: found.id, display_name: found.display_name }]
    : (exchange.quotes ?? []);
  const common = { chat_id: chat.id, created_at: time };
  history.messages.push({ id: newId(), type: 'USER', message: ask, files, quotes, ...common });
  const message: StoredMessage = { id: newId(), type: 'SYSTEM', message: '', status: '', ...common };
  history.messages.push(message);

  const trade = exchange.goods
    ? { ...LAMPS, goods: [newGoods(exchange.goods)] as typeof LAMPS.goods }
    : LAMPS;
  const findCompany = (name: string) => history.companies.find((company) => company.display_name === name);
  const quoted = quotes.find((quote) => quote.type === 'company_basic');
  const name = quoted?.display_name ?? companyNamedIn(ask);
  // Other data refer to the company that a conversation names by this id.
  const idOfNamed = quoted?.id ?? (chat.id - 100) * 100 + 5;
  const named =
    name && (findCompany(name) ?? inventTopic(name, trade.goods[0], idOfNamed, chat.user_id, time).company);
  const input: ScriptInput = {
    said: [...(count ? [`${count} 家`] : []), ask],
    text: ask,
    user_id: chat.user_id,
    time,
    trade,
    quotes,
    findCompany,
    companies: named ? [named] : history.companies.filter((company) => company.chat_card_ids.length),
    newId,
    freeChecks: 1,
    rememberedChoices: {},
  };
  const applyFrames = (frames: TimedFrame[], start: number) => {
    for (const frame of frames) {
      applyFrame(message, frame, new Date(start + frame.at).toISOString());
      for (const company of frame.outcome?.companies ?? []) {
        const known = history.companies.find(({ id }) => id === company.id);
        if (!known) history.companies.push(company);
        else known.has_background_check ||= company.has_background_check;
      }
      if (frame.outcome?.report) history.reports.push(frame.outcome.report);
    }
  };
  const reply = new PastReply(message.id, chat.id, time);
  const script = say ? scriptThatSays(say) : (chosen ?? workOf(findWork(ask)!).script);
  applyFrames(reply.end(script(reply, input)), begin);

  const question = message.interrupts?.at(-1);
  if (answer && question) {
    const resumedAt = begin + 90_000;
    const resume_at = new Date(resumedAt).toISOString();
    const { approval_id = null } = question;
    const value = { ...answer, approval_id, remember_today: false, resume_at };
    const texts = storeAnswer(message, question, value, resume_at);
    const rest = new PastReply(message.id, chat.id, resume_at, question.thinking_seconds);
    const continuation = question.questions ? findBuyers : continueScript(question.approval_scope);
    const said = question.questions ? [texts.join('，'), ...input.said] : input.said;
    const answeredInput = { ...input, said, interrupt: question, answer: value, texts };
    applyFrames(rest.end(continuation(rest, answeredInput)), resumedAt);
  }
  Object.assign(message, updates);
}
