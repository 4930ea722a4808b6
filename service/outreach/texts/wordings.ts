import otherSentences from './other-sentences.txt?raw';
import planMails from './plan-mails.txt?raw';
import { fill, readSentence, valuesIn, type Sentence } from './sentence';

export const TONES = ['usual', 'formal', 'casual'] as const;
/** Sentences that the service can say in each tone, with their translation. */
const SENTENCES = `${planMails}\n${otherSentences}`
  .split('\n')
  .filter((line) => line.includes(' | '))
  .map((line) => ({ wordings: line.split(' = ')[0]!.split(' | '), chinese: readSentence(line)[1] }));
export const WORDINGS: readonly Sentence[] = SENTENCES.flatMap(({ wordings, chinese }) =>
  wordings.map((english) => [english, chinese] as const),
);

/** The sentence in this tone, else in another one. Undefined if it has only one wording. */
export function reword(sentence: string, tone?: (typeof TONES)[number]): string | undefined {
  for (const { wordings } of SENTENCES)
    for (const [at, template] of wordings.entries()) {
      const values = valuesIn(template, sentence);
      // Formal sentences differ most from the others.
      const other = at === 1 ? 0 : 1;
      if (values) return fill(wordings[tone ? TONES.indexOf(tone) : other]!, values);
    }
  return undefined;
}
