import { englishName, type Product } from '../../trade/goods';
import type { MailReply } from '../records';
import text from './replies.txt?raw';
import { fill, readSentence, type Sentence } from './sentence';

interface ReplyTemplate {
  lines: Sentence[];
  /** What the user can answer, unless the buyer only asks questions: sentences, and facts to mention, such as "认证、交期". */
  answer: Sentence[];
  /** The assistant's analysis, in Chinese. */
  intent: string;
  summary: string;
  requirements: string[];
  next: string;
}

const isAnswer = (line: string): boolean => line.startsWith('> ');

/**
 * The buyers' replies, in turn, separated by empty lines. The first line is the assistant's analysis: intent, summary,
 * requirements and next step. Each other line is a sentence with its translation; those with ">" answer the reply. All fit any
 * goods: nobody orders 500 pieces of rice.
 */
const REPLIES: readonly ReplyTemplate[] = text
  .trim()
  .split('\n\n')
  .map((block) => {
    const [insight = '', ...lines] = block.split('\n');
    const [intent = '', summary = '', requirements = '', next = ''] = insight.split('|');
    return {
      lines: lines.filter((line) => !isAnswer(line)).map(readSentence),
      answer: lines.filter(isAnswer).map((line) => readSentence(line.slice(2))),
      intent,
      summary,
      requirements: requirements.split('、').filter(Boolean),
      next,
    };
  });
export const REPLY_SENTENCES: readonly Sentence[] = REPLIES.flatMap(({ lines, answer }) => [
  ...lines,
  ...answer.filter(([, chinese]) => chinese),
]);

/** The special answer to a buyer's mail that the service has written; undefined for any other text. */
export const answerTo = (mail: string): Sentence[] | undefined =>
  REPLIES.find(
    ({ lines, answer }) =>
      answer.length &&
      lines.every(([english]) => english.split(/\{\w+\}/).every((part) => mail.includes(part))),
  )?.answer;

/** The text of the buyer's reply with this number, and the assistant's analysis. */
export function writeReply(
  number: number,
  name: string,
  goods: Product,
): Pick<MailReply, 'text' | 'insight'> {
  const { lines, intent, summary, requirements, next } = REPLIES[number % REPLIES.length]!;
  const body = lines.map(([english]) => fill(english, { goods: englishName(goods) })).join(' ');
  const inChinese = (words: string) => fill(words, { goods: goods.name });
  return {
    text: `Hello,\n\n${body}\n\nKind regards\n${name || 'Purchasing Team'}`,
    insight: {
      intent_label: intent,
      summary: inChinese(summary),
      requirements: requirements.map(inChinese),
      next_suggestion: inChinese(next),
    },
  };
}
