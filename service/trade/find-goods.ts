import { EXAMPLES } from '../chat/scripts/examples';
import { withoutMarkets } from '../prospects/markets';
import { splitWords } from './dictionary';
import { goodsByName, isKnownGoods, isLatin, type Product } from './goods';

let commonWords: Set<string> | undefined;
/** Words that occur in requests for any goods, and signs between words. */
const isCommon = (word: string): boolean => {
  commonWords ??= new Set(splitWords(Object.values(EXAMPLES).join('\n').toLowerCase()));
  return commonWords.has(word.toLowerCase()) || /^[\d\s一二三四五六七八九十]*$|^[^\p{L}]+$/u.test(word);
};

const COMPANY = /[A-ZÀ-Ý][\p{Script=Latin}&.'-]*(?: [A-Z&][\p{Script=Latin}&.()'-]*)+/gu;
/** The parts of a text that are not common to all requests, the longest first. */
function uncommonParts(text: string): string[] {
  const parts = [''];
  const words = splitWords(withoutMarkets(text.replaceAll(COMPANY, '\n')));
  for (const [index, word] of words.entries()) {
    const isJoint = /^[ 、]$/.test(word) && parts.at(-1);
    // "304 不锈钢" is a kind of steel, "5 家" a number.
    const isKind = /^\d{3,}$/.test(word) && !isCommon(words[index + 1] ?? '');
    if (isCommon(word) && !isJoint && !isKind) parts.push('');
    else parts.push(`${parts.pop()}${word}`);
  }
  return (
    parts
      .map((part) => part.replace(/^[ 、]+|[ 、]+$/g, ''))
      // A single capitalised word is the name of a person or a company.
      .filter((part) => part.length > 1 && !/^[A-ZÀ-Ý]\p{Ll}+$/u.test(part))
      .toSorted((one, other) => other.length - one.length)
  );
}

/** The user's words for the goods in a text; '' if it names none. */
export function wordsForGoods(text: string): string {
  const parts = uncommonParts(text);
  return parts.find(isKnownGoods) ?? parts.find((part) => !isLatin(part)) ?? parts[0] ?? '';
}

/** The goods named in a request. An English name beside the Chinese one is the user's own, and therefore taken. */
export function findGoodsIn(text: string): Product | undefined {
  const words = wordsForGoods(text);
  const english = uncommonParts(text).find(isLatin);
  if (!words) return undefined;
  return {
    ...goodsByName(words),
    ...(english ? { english: english.charAt(0).toUpperCase() + english.slice(1) } : {}),
  };
}

/** The goods that a user says he makes or sells: "我们做竹制餐具的". */
export const findStatedGoods = (text: string): Product | undefined =>
  findGoodsIn(
    /(?:我们?|公司|工厂|我司|主营|产品|品类)[^，。；\n]*(?:[做产造卖营]|出口|[是为：:])[^，。；\n]+/.exec(
      text,
    )?.[0] ?? '',
  );
