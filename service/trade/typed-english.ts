import claims from './claims.txt?raw';
import { nameOfOwn } from './goods';

/** How sentences begin that need nothing more: questions, then those with a subject, and requests. */
const QUESTION =
  /^(?:what|which|when|where|who|how|do|does|did|could|would|may|shall|are you|is (?:it|this)|(?:can|have|will|should) (?:you|we|I))\b/i;
const COMPLETE =
  /^(?:(?:we|our|I|my|it|its|they|their|you|your|the|this|that|these|those|there|each|every|all|both|please|let|if|as|yes|thank|sure)\b|no,|no problem|of course|for .* (?:we|you) )/i;
/** "shelf life is 12 months", but not "easy to wash and can be folded". */
const STATEMENT =
  /^(?:(?!(?:to|and|or|but|with|that|which|for|from|only|just)\b)[^\s,]+ ){1,4}(?:is|are|has|have|can|cannot|will|needs?|comes?|costs?|takes?|lasts?)\b/i;
/** How other words become a sentence. "comes with a lid" is about the goods, "visit you in May" about the supplier. */
const BEGINNINGS: readonly (readonly [words: RegExp, beginning: string])[] = [
  [
    /^(?:can )?(?=(?:visit|meet|send|offer|provide|supply|support|ship|make|accept|give|deliver|produce|print|pack|help|show) )/i,
    'We can ',
  ],
  [/^(?=looking )/i, 'I am '],
  [/^(?=hope )/i, 'I '],
  [/^(?=with )/i, 'Each product comes '],
  [/^(?=(?:is|can|has|comes|needs|fits|lasts|does|will) )/i, 'Each product '],
  [/^(?=(?:are|have|come|need|fit|last|do) )/i, 'Our products '],
];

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
