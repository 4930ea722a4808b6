import type { ComposerQuote } from '@/conversation/types';
import { HOUR } from '../../core';
import type { ProspectCompany } from '../../prospects/records';
import { LAMPS } from '../../trade/example';
import { applyFrame } from '../answer/apply-frame';
import { storeAnswer } from '../answer/interrupts';
import { Reply } from '../answer/reply';
import type { ChatRecord, FrameData, Outcome, StoredMessage, TimedFrame } from '../records';
import { chooseScript, continueScript } from '../scripts/choose';
import { findBuyers } from '../scripts/find-buyers';
import type { AnswerScript, ScriptInput } from '../scripts/script';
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

  const input: ScriptInput = {
    text: ask,
    requests: [...(count ? [`${count} 家`] : []), ask],
    user_id: chat.user_id,
    time,
    trade: LAMPS,
    quotes,
    lastMails: [],
    findCompany: (name) => history.companies.find((company) => company.display_name === name),
    companies: history.companies.filter((company) => company.chat_card_ids.length),
    newId,
    freeChecks: 1,
    hasKnowledgeBase: true,
    rememberedChoices: {},
  };
  const applyFrames = (frames: TimedFrame[], start: number) => {
    for (const frame of frames) {
      applyFrame(message, frame, new Date(start + frame.at).toISOString());
      for (const company of frame.outcome?.companies ?? []) {
        const known = history.companies.find(({ id }) => id === company.id);
        if (!known) history.companies.push(company);
        else if (company.check_findings)
          Object.assign(known, { has_background_check: true, check_findings: company.check_findings });
      }
      if (frame.outcome?.report) history.reports.push(frame.outcome.report);
    }
  };
  const reply = new PastReply(message.id, chat.id, time);
  const script = say ? scriptThatSays(say) : (chosen ?? chooseScript(ask));
  applyFrames(reply.end(script(reply, input)), begin);

  const question = message.interrupts?.at(-1);
  if (answer && question) {
    const resumedAt = begin + 90_000;
    const resume_at = new Date(resumedAt).toISOString();
    const { approval_id = null } = question;
    const value = { ...answer, approval_id, remember_today: false, resume_at };
    const texts = storeAnswer(message, question, value, resume_at);
    const rest = new PastReply(message.id, chat.id, resume_at, question.thinking_seconds);
    const continuation = question.questions ? findBuyers : continueScript(question);
    const requests = [texts.join('，'), ...input.requests];
    const answeredInput = { ...input, requests, interrupt: question, answer: value, texts };
    applyFrames(rest.end(continuation(rest, answeredInput)), resumedAt);
  }
  Object.assign(message, updates);
}
