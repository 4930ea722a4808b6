import { ENTRIES } from '../knowledge/entries';
import { answerQuestion } from '../scripts/answer-question';
import type { Exchange } from './exchange';

const GOODS = ['灯具', '五金', '宠物用品', '厨具', '园艺工具', '玩具'];
const QUESTIONS = ENTRIES.filter(({ area }) => ['deals', 'money', 'rules', 'transport'].includes(area));

/** Daily questions with their answers, each about another subject than the one before. */
export const smallTalk = (count: number): Exchange[] =>
  Array.from({ length: count }, (_, index) => {
    const { name, questions } = QUESTIONS[index % QUESTIONS.length]!;
    const text = questions[Math.floor(index / QUESTIONS.length) % questions.length]!;
    return { ask: text.replace('○', GOODS[index % GOODS.length]!), script: answerQuestion(name) };
  });
