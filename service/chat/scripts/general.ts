import { ENGLISH_TOPICS } from './advice/english';
import { MARKET_TOPICS } from './advice/markets';
import { OWN_TOPICS } from './advice/own-facts';
import { PAPER_TOPICS } from './advice/papers';
import { SERVICE_TOPICS } from './advice/service';
import { STARTING_TOPICS } from './advice/starting';
import { readQuestion, type Answers } from './advice/topic';
import { TRADING_TOPICS } from './advice/trading';
import { WORDING_TOPICS } from './advice/wording';
import { SUBJECT_EXAMPLES } from './examples';
import type { AnswerScript } from './script';
import { REMARKS, understand, type Subject } from './understand';

const ANSWERS: Required<Answers> = {
  ...ENGLISH_TOPICS,
  ...MARKET_TOPICS,
  ...OWN_TOPICS,
  ...PAPER_TOPICS,
  ...SERVICE_TOPICS,
  ...STARTING_TOPICS,
  ...TRADING_TOPICS,
  ...WORDING_TOPICS,
};

const isInEnglish = (text: string) => !/\p{sc=Han}/u.test(text) && /[a-z]{2,} [a-z]{2,}/i.test(text);

/** The first example of a subject; ○ stands for the goods. */
const exampleOf = (subject: Subject) => SUBJECT_EXAMPLES[subject].trim().split('|')[0]!;

/**
 * Answers a question free of charge. If the subject is only a guess, the answer begins with the question that it assumes; without
 * a subject it is the greeting, which lists what can be asked.
 */
export const giveAdvice =
  (subject?: Subject): AnswerScript =>
  (reply, input) => {
    const { isGuess } = understand(input.text);
    const isUnclear = !subject || (isGuess && REMARKS.has(subject));
    const greeting = isInEnglish(input.text) ? 'inEnglish' : 'greeting';
    const answer = ANSWERS[isUnclear ? greeting : subject];
    const text = typeof answer === 'function' ? answer(readQuestion(input)) : answer;
    reply.step('理解问题', ['正在梳理你的需求']).endSteps().wait(250);
    if (isUnclear)
      reply.say(text.replace(/^你好，我是你的外贸助手，/, '这一句我没有完全听懂，可以换个说法再问一次。我'));
    else if (isGuess)
      reply.say(
        `你想问的可能是“${exampleOf(subject).replace('○', input.trade.goods[0].name)}”。不是的话，换个说法再问我一次。\n\n${text}`,
      );
    else reply.say(text);
    return { intent: ['general'], kb_used: false };
  };
