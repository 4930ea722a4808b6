import { fill } from '../outreach/texts/sentence';
import lines from './patterns.txt?raw';

/** Reads patterns with their names, the most specific first. Names in braces stand for patterns at the top. */
export function readPatterns(text: string): { name: string; words: RegExp; to: string }[] {
  const all = text.split('\n').map((line) => line.split('\t'));
  return all.flatMap(([name = '', words = '', flags = 'u', to = '']) =>
    /^[a-z]/.test(name) ? { name, words: new RegExp(fill(words, Object.fromEntries(all)), flags), to } : [],
  );
}
/** Finds the patterns of a text by name. Those with the same name are one pattern. */
export function wordingsIn(text: string): (name: string) => RegExp {
  const found = new Map<string, RegExp>();
  for (const { name, words } of readPatterns(text)) {
    const others = found.get(name);
    found.set(name, others ? new RegExp(`${others.source}|${words.source}`, others.flags) : words);
  }
  return (name) => found.get(name)!;
}
export const patternOf = wordingsIn(lines);
/** The patterns of one name in their order, with what stands for them in the last column. */
export const changesOf = (wanted: string) =>
  readPatterns(lines).flatMap(({ name, words, to }) => (name === wanted ? [[words, to] as const] : []));
export const patternsOf = (name: string): RegExp[] => changesOf(name).map(([words]) => words);
