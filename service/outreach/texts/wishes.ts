import { claimInEnglish, readClaims } from '../../trade/claims';
import { ownClauses } from '../../trade/company-facts';
import type { Trade } from '../../trade/example';
import { isLatin } from '../../trade/goods';
import { deliveryTermIn } from '../../trade/places';
import { factInEnglish, termsIn } from './facts';

/** Words between a request for a mail and what the mail should say. */
const BEFORE_CONTENT =
  /^.*?(?:提到|提一?下|(?<=[，,、\s])说|说(?:一?下|明|说|清楚|(?=我们))|讲(?:一?下|讲|清楚)|强调|突出|重点是?|主要是?|写上|写明|加上|告诉(?:他们?|对方|客户)?|回复(?:他们?|对方|客户)?[：:，,]|[：:])/s;

interface Wishes {
  /** In English. */
  sentences: string[];
  /** What the user wants the mail to say, but has no English yet. */
  unknown: string[];
}

/** What a mail should say according to the request for it: "写一封开发信，提到样品免费、交期 30 天". */
export function readWishes(text: string, trade: Trade): Wishes {
  const content = BEFORE_CONTENT.test(text) ? ownClauses(text.replace(BEFORE_CONTENT, '')) : [];
  const wishes: Wishes = { sentences: [], unknown: [] };
  const clauses = ownClauses(text).flatMap((clause) => {
    const parts = clause.split(/[、和]/);
    return claimInEnglish(clause, trade) || !parts.every((part) => /\p{sc=Han}{2}/u.test(part))
      ? clause
      : parts;
  });
  for (const { clause, english } of readClaims(clauses, trade)) {
    const facts = termsIn(clause).flatMap((fact) => factInEnglish(fact, trade) ?? []);
    // The balance and the deposit are one sentence, although they are two clauses.
    const payment = facts.find((fact) => / deposit and the balance |^Our price /.test(fact));
    const known = payment ? [payment] : english ? [english] : facts;
    const isContent = content.some((one) => one.includes(clause) || clause.endsWith(one));
    // The delivery term stands behind the price.
    if (trade.facts.price && known[0]?.startsWith('Our prices are ')) continue;
    if (known.length) wishes.sentences.push(...known);
    else if (isContent && !deliveryTermIn(clause))
      wishes.unknown.push(isLatin(clause) ? clause : clause.replace(BEFORE_CONTENT, ''));
  }
  return { ...wishes, sentences: [...new Set(wishes.sentences)] };
}

/** Tells the user what a mail does not say yet. */
export const describeUnknown = ({ unknown }: Wishes): string =>
  unknown.length
    ? `\n\n没有写进去：${unknown.map((words) => `“${words}”`).join('、')}。这几点的英文我还不会写，直接给我英文句子，例如“加上：We can visit you in May.”。`
    : '';
