import { readPatterns } from '../../trade/company-facts';
import wordings from './wordings.txt?raw';

const ALL = readPatterns(wordings);
/** The wordings of one name as a pattern. */
export function wordingOf(name: string): RegExp {
  const words = ALL.flatMap((one) => (one.name === name ? one.words : []));
  return new RegExp(words.map(({ source }) => source).join('|'), words[0]!.flags);
}
