import { changesOf, patternOf } from '../edit-requests/patterns';
import claims from './claims.txt?raw';
import { nameOfOwn } from './goods';

const QUESTION = patternOf('question');
const COMPLETE = patternOf('complete');
const STATEMENT = patternOf('statement');
const BEGINNINGS = changesOf('beginning');

/** Makes a sentence of what the user has typed in English about his goods or `subject`, which often has no subject or verb. */
export function sentenceOf(typed: string, trade: Parameters<typeof nameOfOwn>[0], subject?: string): string {
  // Names keep their capital.
  const words = typed.trim().replace(/^[A-Z][a-z]*(?= )/, (word) => {
    const small = word.toLowerCase();
    return claims.includes(` ${small} `) ? small : word;
  });
  const isComplete =
    /^\p{Lu}.* .* .*[.!]$/u.test(typed) || [QUESTION, COMPLETE, STATEMENT].some((one) => one.test(words));
  const [start, beginning] = BEGINNINGS.find(([one]) => one.test(words)) ?? [
    /^/,
    subject ?? `About our ${nameOfOwn(trade).replace(/.* and .*/, 'products')}: `,
  ];
  return (isComplete ? words : words.replace(start, beginning))
    .replace(/^\p{Ll}/u, (first) => first.toUpperCase())
    .replace(/[^.?!"”’)]$/, QUESTION.test(words) ? '$&?' : '$&.');
}
