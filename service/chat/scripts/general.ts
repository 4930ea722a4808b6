import type { Trade } from '../../trade/example';
import { ENGLISH_TOPICS, ENGLISH_WELCOME } from './advice/english';
import { MARKET_TOPICS } from './advice/markets';
import { OWN_TOPICS } from './advice/own-facts';
import { PAPER_TOPICS } from './advice/papers';
import { ACCOUNT_TOPICS, SERVICE_TOPICS } from './advice/service';
import { STARTING_TOPICS } from './advice/starting';
import { readQuestion } from './advice/topic';
import { TRADING_TOPICS } from './advice/trading';
import { WORDING_TOPICS } from './advice/wording';
import { refineList } from './refine-list';
import type { AnswerScript } from './script';

/** In the order in which they are tried. */
const TOPICS = [
  ...OWN_TOPICS,
  ...WORDING_TOPICS,
  ...ACCOUNT_TOPICS,
  ...MARKET_TOPICS,
  ...STARTING_TOPICS,
  ...PAPER_TOPICS,
  ...TRADING_TOPICS,
  ...SERVICE_TOPICS,
];

const WELCOME = ({ goods: [{ name }] }: Trade) => `在这里可以帮你做三件事：

- **找到对的买家**：告诉我产品和目标市场，我会结合海关记录筛选正在进口的公司。
- **判断值不值得跟**：把公司名发给我，我来查它的规模、采购频率和风险。
- **把话说好**：开发信、报价跟进、异议回复，都可以交给我先写一版。

你可以直接说“帮我找德国的${name}进口商”。在你这样说之前，我不会开始任何要花小鱼干的工作。`;

/** Greetings and questions about the assistant; they get a welcome without an apology. */
const GREETING = /^(?:你好|您好|hi|hello|在吗|嗨)|你是谁|你叫|你(?:能|会|可以)(?:做|帮)/i;

const isInEnglish = (text: string) => !/\p{sc=Han}/u.test(text) && /[a-z]{2,} [a-z]{2,}/i.test(text);
const adviceOn = (text: string) =>
  (isInEnglish(text) ? ENGLISH_TOPICS : TOPICS).find(([words]) => words.test(text))?.[1];
export const hasAdvice = (text: string): boolean => adviceOn(text) !== undefined;

/** Free advice on common export topics, or an overview of what the assistant can do. */
export const giveAdvice: AnswerScript = (reply, input) => {
  const { text, trade } = input;
  const answer = adviceOn(text);
  const welcome = isInEnglish(text)
    ? ENGLISH_WELCOME
    : `${GREETING.test(text) ? '我是你的外贸助手，' : '这一句我还答不好，就不乱说了。'}${WELCOME(trade)}`;
  reply.step('理解问题', ['正在梳理你的需求']).endSteps();
  const advice = typeof answer === 'function' ? answer(readQuestion(text, trade)) : (answer ?? welcome);
  reply.wait(250).say(refineList(input) ?? advice);
  return { intent: ['general'], kb_used: false };
};
