import { patternOf } from '../../edit-requests/patterns';
import { englishIn } from '../../edit-requests/read-request';
import { claimInEnglish, DEPENDENT, readClaims, typedFor } from '../../trade/claims';
import { LAMPS, type Trade } from '../../trade/example';
import { isLatin } from '../../trade/goods';
import { namesIn, partNamed } from '../../trade/other-names';
import { deliveryTermIn } from '../../trade/places';
import { sentenceOf } from '../../trade/typed-english';
import { minimumIn, readPrice, writePrices, type Price } from './prices';

/** What the user tells a buyer. */
export interface Said {
  clause: string;
  /** Undefined if there is no English for all of the clause. */
  english: string | undefined;
}

const CONDITION = patternOf('condition');
const OTHER_GOODS = patternOf('other goods');

const PART = patternOf('part');

/** Puts a condition behind what depends on it: "这周下单的话，给他3%". */
const conditionsLast = (clauses: readonly string[]): string[] =>
  clauses
    .join('\n')
    .replaceAll(
      /^((?!.*(?:没关系|也[可行]))(?:他们?|客户)?(?:如果|要是|只要).{1,12}|.{1,12}的话)\n(.+)$/gm,
      '$2\n$1',
    )
    .match(/.+/g) ?? [];

/** Writes what the user says as English sentences. A clause never loses its condition or the goods that it is about. */
export function readOffer(clauses: readonly string[], trade: Trade): Said[] {
  const said: (Said & { price?: Price | undefined })[] = [];
  let term = '';
  for (const { clause, english } of readClaims(conditionsLast(clauses), trade)) {
    const last = said.at(-1);
    // Without its condition, a promise would say too much.
    const both = last && `${last.clause}，${clause}`;
    const words = englishIn(clause) ?? (isLatin(clause) && /[a-z] [a-z]/.test(clause) ? clause : undefined);
    const typed = words && sentenceOf(words, trade);
    const found = typed ? undefined : readPrice(clause, trade, last?.price);
    const price = found?.english || !english ? found : undefined;
    const written = typed ?? (price ? price.english : english);
    const condition =
      minimumIn(clause) ??
      (written && !/^(?:如果|要是|只要)|的话$/.test(clause)
        ? undefined
        : namesIn(clause.toLowerCase().replaceAll('她', '他'))(['{condition}'], [])?.['condition']);
    // "不收钱" says nothing alone, and "25毫米厚" after "台面是真石板" is about the tops.
    const [, part = ''] = PART.exec(last?.clause ?? '') ?? [];
    const subject = new RegExp(`^${part && partNamed(part) ? 'Our |' : ''}${DEPENDENT}`);
    const isAboutLast = both && !last.english && subject.test(written ?? '') && !typedFor(clause, trade);
    const isElliptical = price ?? written?.startsWith('Our ');
    const dependsOnLast = isElliptical
      ? OTHER_GOODS.test(last?.clause ?? '')
      : clause.startsWith('运费') && (last?.clause.length ?? 0) > 3;
    const continues = written
      ? dependsOnLast && !last?.english && claimInEnglish(both ?? '', trade)
      : CONDITION.test(clause) && (last?.english ?? claimInEnglish(both ?? '', trade));
    if (isAboutLast) Object.assign(last, { clause: both, english: typedFor(both, trade) });
    else if (last && condition) {
      last.clause += `，${clause}`;
      last.english &&= last.english
        .replace(/ each$/, / (?:m|kg|tonnes)$/.test(condition) ? '' : '$&')
        .replace(/\.?$/, ` ${condition}$&`);
    } else if (!price && deliveryTermIn(clause) && clause.length < 12) term = deliveryTermIn(clause)!;
    else if (last && both && continues)
      Object.assign(last, { clause: both, english: claimInEnglish(both, trade), price: undefined });
    else {
      const same = said.find((one) => written && one.english === written);
      if (same?.price) same.price.term ||= price?.term ?? '';
      else said.push({ clause, english: written, price });
    }
  }
  const priced = said.filter(({ english, price }) => english && price);
  const sentences = writePrices(
    priced.map(({ english, price }) => ({ ...price!, english })),
    term,
  );
  for (const [at, one] of priced.entries()) one.english = sentences[at];
  return term && !priced.length ? [...said, { clause: term, english: `Our prices are ${term}.` }] : said;
}

/** Whether some of these clauses can be said in English, whatever the user's goods are. */
export const hasEnglish = (...clauses: string[]): boolean =>
  readOffer(clauses, LAMPS).some(({ english }) => english);
