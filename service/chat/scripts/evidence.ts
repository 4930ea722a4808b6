import { CERTIFICATES } from '../../trade/company-facts';
import { namesPerson } from '../../trade/names-in-english';
import { says, wordingOf } from './wordings';

export const QUESTION = wordingOf('question');
/** "不对，是 300 台" */
export const CORRECTION = wordingOf('correction');
const BLANKS = new RegExp(
  String.raw`(?<=\p{sc=Han})(?:\s+(?=\p{sc=Han}|\d+\p{sc=Han}{1,2}(?:起|工人))|(?<![有过到办])\s+(?=${CERTIFICATES.source}))|\s+(?=[有可想找帮]|公司\s*[A-Z])`,
  'giu',
);
/** Puts commas for the blanks between clauses: "做饮水机 有CE认证". Headings get a colon: "联系人 林国强". */
export const commasForBlanks = (text: string): string =>
  text
    .replaceAll(/(?<=(?:^|[\s，,])(?:公司|厂名|产品|主营|联系人|地址))\s+(?=\p{sc=Han})/gu, '：')
    .replaceAll(BLANKS, '，');
export const clausesIn = (text: string): string[] =>
  text.match(/[^，。；：！,;:!\s](?:, ?(?:Ltd|Inc)\b|[^，。；：！,;:!\n])+/g) ?? [];

/** "署名用 Sofia Li，公司英文名是 Bright Harbor Co., Ltd." */
export const tellsNames = (text: string): boolean =>
  clausesIn(text).every(namesPerson) && !QUESTION.test(text);
/** "起订量改成500" */
const tellsTerms = (text: string): boolean =>
  tellsNames(text) || ((says('own term', text) || CORRECTION.test(text)) && !QUESTION.test(text));
/** "做电子门锁的", "304不锈钢，壁厚1.2毫米，300台起订" */
function tellsFacts(text: string): boolean {
  const clauses = clausesIn(text);
  const isMaker = clauses.some((clause) => says('makes goods', clause) && /^[我本咱俺]|的$/.test(clause));
  const facts = clauses.filter((clause) => says('fact', clause)).length;
  const isRequest = ['request', 'change', 'tells buyer'].some((name) => says(name, text));
  return (isMaker || (facts > 1 && facts >= clauses.length / 3)) && !isRequest && !QUESTION.test(text);
}

export const asksForMail = (text: string): boolean =>
  says('first mail', text) && !QUESTION.test(clausesIn(text)[0] ?? '');

/** The entry for what the user tells about his company. */
export const INTRODUCTION = '我们公司的情况';

/** Points for a meaning that the wording suggests, whatever the subject is. */
const SURE = 40;
const PROBABLE = 8;
const LIKELY = 2;
/** Points for requests about mails and for introductions. `hasMail` tells whether the chat has shown a mail. */
export function evidenceIn(text: string, hasMail: boolean): Partial<Record<string, number>> {
  if (says('translate', text)) return { 中文句子翻成英文: SURE };
  // A buyer's sentence ends where the user's own words begin.
  const offers = clausesIn(text.replaceAll(/[.?!][”"]?\s*(?=\p{sc=Han})/gu, '，')).some(
    (clause) => says('term', clause) && !says('no term', clause),
  );
  if (offers && says('reply', text)) return { reply: SURE };
  // "价格先不写" may belong to the request for a new mail.
  if (asksForMail(text) || (hasMail && says('follow up', text))) return { mail: SURE };
  const isOwn = tellsTerms(text);
  // "客户要求产品通过REACH" is no certificate that he has.
  const told = says('buyer wants', text) ? -PROBABLE : tellsFacts(text) ? PROBABLE : 0;
  const buyers = says('no customers', text) ? -PROBABLE : 0;
  // "你建议去哪" wants an answer, no question.
  const ask = QUESTION.test(text) ? -LIKELY : 0;
  if (!hasMail) return { buyers, ask, [INTRODUCTION]: isOwn && !says('tells buyer', text) ? SURE : told };
  // "写封严重的" asks for another mail.
  const isOther = QUESTION.test(text) || /[写来发]一?封/.test(text);
  const isTerms = !QUESTION.test(text) && clausesIn(text).every((clause) => says('own terms', clause));
  const change = says('change', text) || isOwn || isTerms ? SURE : isOther ? 0 : LIKELY;
  return { plan: change, [INTRODUCTION]: told };
}
