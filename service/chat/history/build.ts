import type { ComposerQuote } from '@/conversation/types';
import { HOUR } from '../../core/clock';
import type { ProspectCompany } from '../../prospects/records';
import { LAMPS } from '../../trade/example';
import { hear } from '../answer/hear';
import { takeAnswer } from '../answer/interrupts';
import { Reply } from '../answer/reply';
import type { ChatRecord, FrameData, Outcome, StoredMessage, TimedFrame } from '../records';
import { chooseScript, continueScript } from '../scripts/choose';
import type { Asked } from '../scripts/script';
import type { Exchange } from './exchange';
import { exchangesOf } from './exchanges';

export interface History {
  messages: StoredMessage[];
  companies: ProspectCompany[];
  reports: NonNullable<Outcome['report']>[];
}

/** Past answers are read, not watched: every text is one frame. */
class PastReply extends Reply {
  protected override write(type: NonNullable<FrameData['type']>, text: string): this {
    return this.wait(text.length * 12).send({ type, mid: this.mid, v: text });
  }
}

const written = new WeakMap<ChatRecord, History>();

/** What was said in a seeded chat; every domain takes its share of it. */
export function historyOf(chat: ChatRecord): History {
  const held = written.get(chat);
  if (held) return held;
  const exchanges = exchangesOf(chat);
  // Seeds have their numbers below 10000: a hundred for each chat, and more for the long one.
  let last = exchanges.length > 50 ? 6000 : (chat.id - 100) * 100;
  const history = writeHistory(chat, exchanges, () => (last += 1));
  written.set(chat, history);
  return history;
}

/** Writes down a conversation that took an hour. */
export function writeHistory(chat: ChatRecord, exchanges: Exchange[], newId: () => number): History {
  const history: History = { messages: [], companies: [], reports: [] };
  const begin = Date.parse(chat.created_at);
  exchanges.forEach((exchange, index) =>
    add(history, chat, exchange, begin + (HOUR * (index + 0.5)) / exchanges.length, newId),
  );
  return history;
}

function add(
  history: History,
  chat: ChatRecord,
  exchange: Exchange,
  begin: number,
  newId: () => number,
): void {
  const time = new Date(begin).toISOString();
  const { ask, say, answer, count, files = [], later, script: chosen } = exchange;
  const [found] = exchange.quotesFound ? history.companies : [];
  const quotes: ComposerQuote[] = found
    ? [{ type: 'company_basic', id: found.id, display_name: found.display_name }]
    : (exchange.quotes ?? []);
  const common = { chat_id: chat.id, created_at: time };
  history.messages.push({ ...common, id: newId(), type: 'USER', message: ask, files, quotes });
  const message: StoredMessage = { ...common, id: newId(), type: 'SYSTEM', message: '', status: '' };
  history.messages.push(message);

  const asked: Asked = {
    text: ask,
    user_id: chat.user_id,
    time,
    trade: LAMPS,
    quotes,
    find: (name) => history.companies.find((company) => company.display_name === name),
    listed: history.companies.filter((company) => company.chat_card_ids.length),
    newId,
    freeChecks: 1,
    hasProfile: true,
    remembered: {},
    ...(count ? { count } : {}),
  };
  const hearAll = (frames: TimedFrame[], since: number) => {
    for (const frame of frames) {
      hear(message, frame, new Date(since + frame.at).toISOString());
      const known = new Set(history.companies.map(({ id }) => id));
      const fresh = frame.outcome?.companies?.filter(({ id }) => !known.has(id)) ?? [];
      history.companies.push(...fresh);
      if (frame.outcome?.report) history.reports.push(frame.outcome.report);
    }
  };
  const reply = new PastReply(message.id, chat.id, time);
  const ending = say
    ? (reply.step('理解问题').ready().say(say), { intent: ['general'] })
    : (chosen ?? chooseScript(ask))(reply, asked);
  hearAll(reply.end(ending), begin);

  const open = message.interrupts?.at(-1);
  if (answer && open) {
    const resumed = begin + 90_000;
    const resume_at = new Date(resumed).toISOString();
    const { approval_id = null } = open;
    const value = { ...answer, approval_id, remember_today: false, resume_at };
    const words = takeAnswer(message, open, value, resume_at);
    const rest = new PastReply(message.id, chat.id, resume_at, open.thinking_seconds);
    const script = continueScript(open);
    hearAll(rest.end(script(rest, { ...asked, interrupt: open, answer: value, words })), resumed);
  }
  Object.assign(message, later);
}
