import { readPatterns } from '../../trade/company-facts';
import wordings from './wordings.txt?raw';

const ALL = readPatterns(wordings);
const patterns = new Map<string, RegExp>();
/** The wordings of one name as a pattern. */
export function wordingOf(name: string): RegExp {
  const words = ALL.flatMap((one) => (one.name === name ? one.words : []));
  const pattern =
    patterns.get(name) ?? new RegExp(words.map(({ source }) => source).join('|'), words[0]!.flags);
  patterns.set(name, pattern);
  return pattern;
}
/** Whether a text has a wording of this name. */
export const says = (name: string, text: string): boolean => wordingOf(name).test(text);
