import { patternOf } from '../../edit-requests/patterns';
import { englishName, type Product } from '../../trade/goods';
import openings from './openings.txt?raw';
import text from './replies.txt?raw';
import { fill, readSentence, rowsOf, type Sentence } from './sentence';

/**
 * The buyers' replies, in turn, separated by empty lines. The first line is the assistant's analysis: intent, summary,
 * requirements and next step. Each other line is a sentence with its translation. All fit any goods: nobody orders 500 pieces of rice.
 */
const REPLIES = text
  .trim()
  .split('\n\n')
  .map((block) => {
    const [insight = '', ...lines] = block.split('\n');
    const [intent = '', summary = '', requirements = '', next = ''] = insight.split('|');
    return {
      lines: lines.map(readSentence),
      intent,
      summary,
      requirements: requirements.split('、').filter(Boolean),
      next,
    };
  });
/** How an answer begins, by what the buyer says: after a complaint with regret. */
const OPENINGS = rowsOf(openings).map(([words = '', sentence = '']) => ({
  words: new RegExp(words, 'i'),
  sentence: readSentence(sentence),
}));
export const openingFor = (buyersWords: string): string =>
  OPENINGS.find(({ words }) => words.test(buyersWords.replaceAll(SUPPOSED, '')))!.sentence[0];
const SUPPOSED = patternOf('supposed');

export const REPLY_SENTENCES: readonly Sentence[] = [
  ...REPLIES.flatMap(({ lines }) => lines),
  ...OPENINGS.map(({ sentence }) => sentence),
];

/** Whether a buyer's mail can be answered with thanks alone. */
export const needsOnlyThanks = (mail: string): boolean =>
  /^Thank you .*(?<!your email)\.$/.test(openingFor(mail));

/** The text of the buyer's reply with this number, and the assistant's analysis. */
export function writeReply(number: number, name: string, goods: Product) {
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
