import type { ChatMessageFile, ComposerQuote, InterruptResumeValue } from '@/conversation/types';
import { fill } from '../../core';
import { MARKETS } from '../../prospects/markets';
import type { ChatRecord, StoredMessage } from '../records';
import { findBuyers } from '../work/find-buyers';
import { writePlainReport } from '../work/market-report';
import { askForCountry, questionnaire } from '../work/questions';
import { failingAnswer, withdrawnAnswer } from '../work/rare-answers';
import type { AnswerScript } from '../work/script';
import text from './conversations.txt?raw';
import smallTalkText from './small-talk.txt?raw';

/** A question and its answer in a past conversation. */
export interface Exchange {
  ask: string;
  /** The answer's text. If omitted, the question selects a script. */
  say?: string;
  files?: ChatMessageFile[];
  /** The user's answer when the assistant asks a question. If omitted, the question stays open. */
  answer?: Pick<InterruptResumeValue, 'type' | 'value'>;
  /** Number of companies to find. */
  count?: number;
  /** What the companies buy; the goods of the sample company by default. */
  goods?: string;
  /** Later changes of the answer: stopped, rated. */
  updates?: Partial<StoredMessage>;
  /** A script to use instead of the one that the question would select. */
  script?: AnswerScript;
  /** Quotes the first company found in this conversation. */
  quotesFound?: boolean;
  /** Quotes companies from other conversations. */
  quotes?: ComposerQuote[];
}

const SCRIPTS = {
  askForCountry,
  askQuestions: questionnaire.script,
  failingAnswer,
  findBuyers,
  withdrawnAnswer,
  writePlainReport,
};

/** Reads a question, a line with the exchange's other properties, and the answer. The last two may be missing. */
function readExchange(lines: string): Exchange {
  const [, ask = '', properties = '{}', say = ''] = /^(.+)\n?(\{".+)?([^]*)$/.exec(lines.trim()) ?? [];
  const { script, ...more } = JSON.parse(properties) as Omit<Exchange, 'ask' | 'script'> & {
    script?: keyof typeof SCRIPTS;
  };
  return {
    ...more,
    ask,
    ...(say ? { say: say.trim() } : {}),
    ...(script ? { script: SCRIPTS[script] } : {}),
  };
}

/** Conversations of the account `complete` by the id or name of their chat. `{latest}` is the chat list's preview text. */
const CONVERSATIONS = new Map(
  text
    .split(/^=== /m)
    .slice(1)
    .map((section) => [section.slice(0, section.indexOf('\n')), section.split(/^\? /m).slice(1)]),
);
const GOODS = ['灯具', '五金', '宠物用品', '厨具', '园艺工具', '玩具', '文具'];
const QUESTIONS = smallTalkText.split(/^\? /m).slice(1);

/** Questions of an exporter with their answers, for chats of any length. */
export const smallTalk = (count: number): Exchange[] =>
  Array.from({ length: count }, (_, index) => {
    const market = MARKETS[Math.floor(index / QUESTIONS.length) % MARKETS.length]!;
    const goods = GOODS[index % GOODS.length]!;
    const values = { market: market.name, port: market.port, city: market.cities[0]!, goods };
    const [ask = '', ...say] = fill(QUESTIONS[index % QUESTIONS.length]!, values)
      .trim()
      .split('\n');
    return { ask, say: say.join('\n') };
  });
/** A chat with 300 messages. */
const LONG_CHAT = 116;

export function exchangesOf(chat: ChatRecord): Exchange[] {
  const {
    id,
    name,
    company_name,
    latest_message: latest,
    prospect_company_count: count,
    report_count,
  } = chat;
  if (id > 9999) return [];
  const conversation = CONVERSATIONS.get(name) ?? CONVERSATIONS.get(String(id));
  if (conversation)
    return [
      ...smallTalk(id === LONG_CHAT ? 149 : 0),
      ...conversation.map((lines) => readExchange(lines.replace('{latest}', latest))),
    ];
  const goods = GOODS.find((one) => name.includes(one));
  const found = count ? [{ ask: `帮我找${name}`, count, script: findBuyers, ...(goods && { goods }) }] : [];
  const answer = { type: 'selection' as const, value: 0 };
  const first: Exchange[] = [
    ...found,
    ...(report_count ? [{ ask: `对 ${company_name || name} 做背景调查`, answer }] : []),
  ];
  return [
    ...first,
    { ask: first.length ? '结果怎么样？' : name, say: `${latest}\n\n直接告诉我下一步想先看什么。` },
  ];
}
