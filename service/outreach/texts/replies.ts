import { fill } from '../../core';
import type { Goods } from '../../trade/goods';
import texts from './replies.txt?raw';
import { readSentence } from './sentences';

/**
 * The buyers' replies, in turn. The first line is the assistant's analysis: intent, summary, requirements and next step. Each other
 * line is a sentence with its translation. All fit any goods.
 */
const REPLIES = texts
  .trim()
  .split('\n\n')
  .map((block) => {
    const [insight = '', ...lines] = block.split('\n');
    const [intent = '', summary = '', requirements = '', next = ''] = insight.split('|');
    const body = lines.map((line) => readSentence(line).wordings[0]).join(' ');
    return { body, intent, summary, requirements: requirements.split('、').filter(Boolean), next };
  });

/** An automatic reply. */
export const AWAY = 'I am out of office until Monday and will answer when I am back.';

/** The text of the buyer's reply with this number, and the assistant's analysis. */
export function writeReply(number: number, name: string, { name: chinese, english }: Goods) {
  const { body, intent, summary, requirements, next } = REPLIES[number % REPLIES.length]!;
  const inChinese = (words: string) => fill(words, { goods: chinese });
  return {
    text: `Hello,\n\n${fill(body, { goods: english })}\n\nKind regards\n${name || 'Purchasing Team'}`,
    insight: {
      intent_label: intent,
      summary: inChinese(summary),
      requirements: requirements.map(inChinese),
      next_suggestion: `请用自己的邮箱回复，${inChinese(next)}`,
    },
  };
}
