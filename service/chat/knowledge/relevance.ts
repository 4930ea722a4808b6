import { ENTRIES } from './entries';

/** Two characters, or a Latin word. */
const WORDS = /(?=(\p{sc=Han}{2}|(?<!\w)\w{2,}))/gu;
/** How rare some words are in all entries. */
function rarityOf(words: string): number {
  const entries = ENTRIES.filter(({ questions }) => questions.some((one) => one.includes(words)));
  return Math.log(ENTRIES.length / entries.length) * (words.length - 1);
}
/** How much a text is about what a question names, except for the words in `known`. */
export const rateAnswer = (question: string, text: string, known = ''): number =>
  [...new Set(Array.from(question.matchAll(WORDS), ([, word = '']) => word))]
    .filter((word) => text.includes(word) && !known.includes(word))
    .reduce((total, word) => total + rarityOf(word), 0);
/** The beginning of an answer, with the list or quotation that it introduces. */
export const openingOf = (answer: string): string => /^.+?(?<!：)(?=\n\n|$)/su.exec(answer)?.[0] ?? answer;
/** Whether a text names what an entry is about: "要多久" names nothing. */
export const isAbout = (text: string, name: string): boolean =>
  rateAnswer(text, `${name} ${openingOf(ENTRIES.find((entry) => entry.name === name)?.answer ?? '')}`) > 1;
