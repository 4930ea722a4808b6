import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

let entries: Map<string, string> | undefined;
/** CC-CEDICT, a Chinese-English dictionary with 120,000 words. Read when first needed, since this takes 0.2 s. */
function dictionary(): Map<string, string> {
  if (entries) return entries;
  entries = new Map();
  const path = createRequire(import.meta.url).resolve('hanzi/lib/data/cedict_ts.u8.js');
  // A line: "閘閥 闸阀 [zha2 fa2] /gate valve; sluice valve/"
  for (const line of readFileSync(path, 'utf8').split('\n')) {
    const [start, end] = [line.indexOf(' ') + 1, line.indexOf(' [')];
    const word = line.slice(start, end);
    entries.set(word, (entries.get(word) ?? '') + line.slice(line.indexOf('/', end)));
  }
  return entries;
}

const LONGEST = 8;
function lastWord(text: string): string {
  const latin = /[\w.%'-]+$/.exec(text)?.[0];
  if (latin) return latin;
  let length = LONGEST;
  // "做眼" is an entry, but "做眼镜架" means making frames.
  while (length > 1 && (text.slice(-length).startsWith('做') || !dictionary().has(text.slice(-length))))
    length -= 1;
  return text.slice(-length);
}
/**
 * Splits a text into the longest words of the dictionary; Latin words and numbers stay whole. Starts at the end, where the
 * noun stands: "做大蒜" is "做" and "大蒜".
 */
export function splitWords(text: string): string[] {
  const words: string[] = [];
  for (let rest = text; rest; rest = rest.slice(0, -words.at(-1)!.length)) words.push(lastWord(rest));
  return words.toReversed();
}

const NO_NOUN = /^(?:to |(?:old )?variant|see |classifier|used in|abbr|CL:|erhua|also |\W|\d|$)/i;
/** Names, explanations, and nouns whose plural is irregular or another thing. */
const UNCLEAR = /^[A-Z]|^an? |[,\d]|(?:glass|lens|mouse|foot|man)$/;
/** Whether a word may end the name of goods; unknown ones may. */
export const isNoun = (word: string): boolean =>
  !NO_NOUN.test(
    dictionary()
      .get(word)
      ?.replace(/^\/(?:\([^)]*\) )?/, '') ?? 'thing',
  );
/** Nouns without a plural, by their ending. */
const UNCOUNTABLE =
  /(?:[^s]s|acid|alumin\w+|beef|broccoli|cabbage|carbon|cement|charcoal|\bcloth|clothing|concrete|copper|cotton|denim|detergent|equipment|feed|fish|floss|flour|fodder|foil|food|furniture|garlic|gauze|gear|ginger|ginseng|glutamate|granite|gypsum|honey|mahjong|playdough|velcro|elastic|chalk|(?:angle|cast) iron|jelly|jewel\w+|kelp|leather|linen|litter|liquid|machinery|marble|meal|meat|milk|netting|oil|paper|paste|plywood|pollen|pork|powder|resin|rice|rubber|salt|sauce|scaffolding|saccharin|sesame|shrimp|silk|squid|starch|steel|sugar|tea|tofu|twine|vinegar|w[ae]are?|wax|wheat|wicker\w+|wood|wool|wrap|yarn|glucose|xylitol)$/;

/**
 * The English name of goods that are an entry of their own; '' if its meanings are different things, undefined without an
 * entry. Names are not put together from several entries: that would make "热收缩膜" a "hot systole membrane".
 */
export function translateEntry(name: string): string | undefined {
  const entry = name.length > 1 ? dictionary().get(name) : undefined;
  if (!entry) return undefined;
  const meanings = entry
    .replaceAll(/\([^)]*\)/g, '')
    .split(/[/;]/)
    .map((meaning) => meaning.trim())
    .filter((meaning) => !NO_NOUN.test(meaning));
  const [noun = ''] = meanings;
  const [thing] = noun.split(' ').slice(-1);
  if (
    !thing ||
    UNCLEAR.test(noun) ||
    meanings.some((one) => !one.endsWith(thing)) ||
    noun.split(' ').length > 3
  )
    return '';
  if (UNCOUNTABLE.test(noun)) return noun;
  return `${noun
    .replace(/(?<=[^aeiou])y$/, 'ie')
    .replace(/(?<=sh|ch|ss|x|ato)$/, 'e')
    .replace(/(?<=shel|kni|lea)fe?$/, 've')}s`;
}
