import { fill } from '../../core';
import firstMails from './first-mails.txt?raw';
import otherSentences from './other-sentences.txt?raw';
import replies from './replies.txt?raw';

/** The wordings of a sentence, in this order. Some sentences have only the first ones. */
const TONES = ['usual', 'formal', 'friendly', 'short'] as const;
export type Tone = (typeof TONES)[number];

/** Reads "usual | formal | friendly | short = 中文". Words in braces stand for names and figures. */
export function readSentence(line: string): { wordings: string[]; chinese: string } {
  const [english = '', chinese = ''] = line.split(' = ');
  return { wordings: english.split(' | '), chinese };
}

/** A pattern for a sentence with any values. */
const patternOf = (template: string): RegExp =>
  new RegExp(
    `^${template
      .replaceAll(/[.*+?^$()|[\]\\]/g, String.raw`\$&`)
      .replaceAll(/\{(\w+)\}/g, (_, name: string) => `(?<${name}>.+?)`)}$`,
  );

/** Every sentence that the service writes in English. */
const SENTENCES = [firstMails, replies, otherSentences]
  .join('\n')
  .split('\n')
  .filter((line) => line.includes(' = '))
  .map(readSentence)
  .flatMap(({ wordings, chinese }) =>
    wordings.map((template) => ({ pattern: patternOf(template), wordings, chinese })),
  );

function find(text: string) {
  for (const { pattern, ...sentence } of SENTENCES) {
    const match = pattern.exec(text);
    if (!match) continue;
    // The full stop of a sentence can belong to a name at its end: "S.A. de C.V.".
    const values = Object.entries(match.groups ?? {}).map(([name, value]) => [
      name,
      /(?:\.[a-z]{1,2}|Inc|Ltd)$/i.test(value) && text.endsWith(`${value}.`) ? `${value}.` : value,
    ]);
    return { ...sentence, values: Object.fromEntries(values) as Record<string, string> };
  }
  return undefined;
}

export const sentencesIn = (text: string): string[] => text.split(/(?<=[.?!]”?)\s+(?=[“A-Z])(?!Ltd)/);

/** The same sentence in another tone. Sentences that the service has not written stay as they are. */
export function inTone(text: string, tone: Tone): string {
  const found = find(text);
  const wording = found?.wordings[TONES.indexOf(tone)];
  return wording ? fill(wording, found.values).replace('..', '.') : text;
}

/** Names, figures and Chinese need no translation. */
const needsNone = (text: string): boolean =>
  /\p{sc=Han}/u.test(text) || text.split(/\s+/).every((word) => !/^[a-z]/.test(word));
/**
 * Translates a mail by the Chinese beside each sentence. `names` has the Chinese names of goods. What the service has not written stays in
 * English, and says so.
 */
export const translateMail = (mail: string, names: ReadonlyMap<string, string>): string =>
  mail
    .split('\n')
    .map((line) => {
      const [start = ''] = /^(?:(?:Re|Fwd?|Subject):\s*|[-•*>]\s+|\d+\.\s+|\s+)*/i.exec(line) ?? [];
      const translated = sentencesIn(line.slice(start.length)).map((text) => {
        const found = find(text);
        if (!found) return needsNone(text) ? text : `${text}（本地演示不翻译这一句）`;
        const values = Object.entries(found.values).map(([name, value]) => [name, names.get(value) ?? value]);
        return fill(found.chinese, Object.fromEntries(values) as Record<string, string>);
      });
      return start.replace(/^re:\s*/i, '回复：') + translated.join('');
    })
    .join('\n');
