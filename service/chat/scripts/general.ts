import { ENGLISH_TOPICS } from './advice/english';
import { MARKET_TOPICS } from './advice/markets';
import { OWN_TOPICS } from './advice/own-facts';
import { PAPER_TOPICS } from './advice/papers';
import { SERVICE_TOPICS } from './advice/service';
import { STARTING_TOPICS } from './advice/starting';
import { readQuestion, type Answers } from './advice/topic';
import { TRADING_TOPICS } from './advice/trading';
import { WORDING_TOPICS } from './advice/wording';
import type { AnswerScript } from './script';
import type { Subject } from './understand';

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

/** Answers a question free of charge; without a subject, says what the assistant can do. */
export const giveAdvice =
  (subject?: Subject): AnswerScript =>
  (reply, input) => {
    const answer = ANSWERS[subject ?? (isInEnglish(input.text) ? 'inEnglish' : 'greeting')];
    const text = typeof answer === 'function' ? answer(readQuestion(input)) : answer;
    reply.step('理解问题', ['正在梳理你的需求']).endSteps().wait(250);
    reply.say(
      subject
        ? text
        : text.replace(/^你好，我是你的外贸助手，/, '这一句我没有听懂，可以换个说法再问一次。我'),
    );
    return { intent: ['general'], kb_used: false };
  };
