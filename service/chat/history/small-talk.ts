import { PAPER_TOPICS } from '../scripts/advice/papers';
import { TRADING_TOPICS } from '../scripts/advice/trading';
import { SUBJECT_EXAMPLES } from '../scripts/examples';
import { giveAdvice } from '../scripts/general';
import type { Subject } from '../scripts/understand';
import type { Exchange } from './exchange';

const GOODS = ['灯具', '五金', '宠物用品', '厨具', '园艺工具', '玩具'];
const SUBJECTS = Object.keys({ ...PAPER_TOPICS, ...TRADING_TOPICS }) as Subject[];
const QUESTIONS = SUBJECTS.map((subject) => ({
  texts: SUBJECT_EXAMPLES[subject].trim().split(/[|\n]/),
  script: giveAdvice(subject),
}));

/** Daily questions with their answers, each about another subject than the one before. */
export const smallTalk = (count: number): Exchange[] =>
  Array.from({ length: count }, (_, index) => {
    const { texts, script } = QUESTIONS[index % QUESTIONS.length]!;
    const text = texts[Math.floor(index / QUESTIONS.length) % texts.length]!;
    return { ask: text.replace('○', GOODS[index % GOODS.length]!), script };
  });
