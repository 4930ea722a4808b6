import otherSentences from './other-sentences.txt?raw';
import planMails from './plan-mails.txt?raw';
import { fill, valuesIn, type Sentence } from './sentence';

export const TONES = ['usual', 'formal', 'casual', 'short'] as const;
/** Sentences that the service can say in each tone. Short ones that say less have a translation of their own. */
const SENTENCES = `${otherSentences}\n${planMails}`
  .split('\n')
  .filter((line) => line.includes(' = '))
  .map((line) => line.split(' = ').map((one) => one.split(' | ')));
export const WORDINGS: readonly Sentence[] = SENTENCES.flatMap(([wordings = [], chinese = []]) =>
  wordings.map((english, at) => [english, (TONES[at] === 'short' && chinese[1]) || chinese[0]!] as const),
);

const [wish = '', thanks = '', away = ''] = WORDINGS.map(([english]) => english);
/** Open and close a polite mail. */
export const POLITE_SENTENCES: readonly string[] = [wish, thanks];
export const AWAY = away;

/** Those with the most words of their own first: a value may be "Ningbo, China, and would like to …". */
const TEMPLATES = SENTENCES.flatMap(([wordings = []]) =>
  wordings.length > 1 ? wordings.map((template, at) => ({ wordings, at, template })) : [],
).toSorted((one, other) => other.template.length - one.template.length);

/** The sentence in this tone, else in another one. Undefined if it has no such wording. */
export function reword(sentence: string, tone?: (typeof TONES)[number]): string | undefined {
  for (const { wordings, at, template } of TEMPLATES) {
    const values = valuesIn(template, sentence);
    // Formal sentences differ most from the others.
    const other = at === 1 ? 0 : 1;
    const reworded = wordings[tone ? TONES.indexOf(tone) : other];
    if (values) return reworded && fill(reworded, values);
  }
  return undefined;
}
