import { findMarkets, withoutPlaces } from '../../prospects/markets';
import { CERTIFICATES, findCertificates } from '../../trade/company-facts';
import { cityIn } from '../../trade/places';
import { wordingOf } from './wordings';

/** "有CE认证" is a statement, "要什么认证" a question. */
export const QUESTION =
  /[?？吗呢]|(.)[不没]\1|什么|怎么|如何|多[少久长]|哪|咋|啥|谁|(?<!十)几[天个吨封箱件年]|还是|(?:能|会|行|有人.?)[^，。]{0,5}不$/;

export const UNDO = wordingOf('undo');
const CHANGE = wordingOf('change');

const REPLY = wordingOf('reply');
const TERM = wordingOf('term');
const NO_TERM = wordingOf('no term');

const FACT = wordingOf('fact');
const REQUEST = wordingOf('request');
const EVENT = wordingOf('event');

const OWN_TERM = wordingOf('own term');
/** "不对，是 300 台" */
export const CORRECTION =
  /^(?:[哦啊噢]|不对|不是|[说写记搞打弄]?错了?|更正|刚才|应该|改成|是|[，,。\s]|\d+[^\d，,]{0,3}[，,])+(\d[\d.,]*)\s*([^\d\s，,。]{1,3})$/;
/** "BSCI跟GRS都有，Oeko-tex在办" */
const tellsCertificates = (clause: string): boolean =>
  /^(?!.*[客他她找写帮要]).*(?:有了?|齐全|在[办申做]|[过到]了)$/.test(clause) &&
  Object.values(findCertificates(clause)).some(({ length }) => length);
export const isOwnTerm = (text: string): boolean =>
  (OWN_TERM.test(text) || CORRECTION.test(text) || clausesIn(text).every(tellsCertificates)) &&
  !QUESTION.test(text);

const BLANKS = new RegExp(
  String.raw`(?<=\p{sc=Han})(?:\s+(?=\p{sc=Han}|\d+\p{sc=Han}{1,2}(?:起|工人))|(?<![有过到办])\s+(?=${CERTIFICATES.source}))|\s+(?=[有可想找帮])`,
  'giu',
);
/** Puts commas for the blanks between clauses: "做饮水机 有CE认证". Headings get a colon: "联系人 林国强". */
export const commasForBlanks = (text: string): string =>
  text
    .replaceAll(/(?<=(?:^|[\s，,])(?:公司|厂名|产品|主营|联系人|地址))\s+(?=\p{sc=Han})/gu, '：')
    .replaceAll(BLANKS, '，');
export const clausesIn = (text: string): string[] =>
  text.match(/[^，。；：！,;:!\s][^，。；：！,;:!\n]+/g) ?? [];

const MAKES_GOODS = wordingOf('makes goods');
const OWN_TERMS = wordingOf('own terms');
/** Whether a text only tells facts: "304不锈钢，壁厚1.2毫米，CE和UL都有，300台起订". */
export function isStatement(text: string): boolean {
  const clauses = clausesIn(text);
  const [first = ''] = clauses;
  // "做电子门锁的" alone introduces a company.
  const isFactory =
    /.{2}(?:厂家?|公司|加工|(?:制造|生产|供应|出口|贸易)商)$/.test(first) && cityIn(first.slice(0, 6)) !== '';
  const isMaker =
    isFactory ||
    clauses.some(
      (clause) =>
        MAKES_GOODS.test(clause) &&
        ((clause === first && clauses.length > 1) ||
          (clause === clauses[1] && cityIn(first)) ||
          /^[我本咱俺]|的$/.test(clause)),
    );
  const facts = clauses.filter((clause) => FACT.test(clause)).length;
  const others = clauses.filter((clause) => !OWN_TERMS.test(clause));
  const other = isMaker ? [REQUEST] : [REQUEST, EVENT];
  const isOther =
    CHANGE.test(text) || QUESTION.test(text) || other.some((words) => words.test(others.join('，')));
  // "希腊的奶酪厂，10 人以上" and "做指甲油的，意大利" ask for buyers.
  const asksThere =
    findMarkets(first).length || clauses.some((clause) => /^(?:市场)?$/.test(withoutPlaces(clause).trim()));
  return (isMaker || (facts > 1 && facts >= clauses.length / 4)) && !isOther && !asksThere;
}

/** "催一下尾款", "涨价通知，…": the text is for a buyer. */
export const TELLS_BUYER = wordingOf('tells buyer');
const FIRST_MAIL = wordingOf('first mail');
export const asksForMail = (text: string): boolean =>
  FIRST_MAIL.test(text) && !QUESTION.test(clausesIn(text)[0] ?? '');
const FOLLOW_UP = wordingOf('follow up');

/** Points for a meaning that the wording suggests, whatever the subject is. */
const SURE = 40;
const LIKELY = 2;
/** Points for requests about mails. `hasMail` tells whether the chat has shown one. */
export function evidenceIn(text: string, hasMail: boolean): Partial<Record<string, number>> {
  // A buyer's sentence ends where the user's own words begin.
  const offers = clausesIn(text.replaceAll(/[.?!][”"]?\s*(?=\p{sc=Han})/gu, '，')).some(
    (clause) => TERM.test(clause) && !NO_TERM.test(clause),
  );
  if (offers && REPLY.test(text)) return { reply: SURE };
  // "写封严重的" asks for another mail.
  const isOther = QUESTION.test(text) || /[写来发]一?封/.test(text);
  // "价格先不写" may belong to the request for a new mail.
  if (asksForMail(text) || (hasMail && FOLLOW_UP.test(text))) return { mail: SURE };
  const isTerms = clausesIn(text).every((clause) => OWN_TERMS.test(clause)) && !QUESTION.test(text);
  const change = CHANGE.test(text) || isOwnTerm(text) || isTerms ? SURE : isOther ? 0 : LIKELY;
  return hasMail ? { plan: change } : {};
}
