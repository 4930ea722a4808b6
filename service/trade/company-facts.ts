import { patternOf, readPatterns } from '../edit-requests/patterns';
import { partsOf, toNumber } from '../edit-requests/read-request';
import { onlyKnown } from '../outreach/texts/sentence';
import certificates from './certificates.txt?raw';
import factPatterns from './company-facts.txt?raw';
import type { Trade } from './example';
import { deliveryTermIn } from './places';
import { amountInEnglish } from './sentences';

/** Facts about a company, read from its documents. */
export interface CompanyFacts {
  founded?: string;
  employees?: string;
  capacity?: string;
  moq?: string;
  /** Days until samples are sent, and until an order is shipped. */
  sampleDays?: string;
  leadDays?: string;
  payment?: string;
  /** City from which the goods are shipped, in Chinese. */
  city?: string;
  contact?: string;
  /** For one mail: the price in US dollars, its delivery term in English, such as "FOB Ningbo", and the quantity. */
  price?: string;
  /** "per carton"; "each" when absent. */
  unit?: string;
  term?: string;
  amount?: string;
  english?: string;
}

/** GAP may stand between a keyword and its number, up to a comma, where the next term begins: "打样免费，交期45天". */
const FACTS = readPatterns(factPatterns);

export interface Page {
  path: string;
  text: string;
}

/** Times as one amount of days: "20-35天" for "淡季20天，旺季五周". */
export const timesInDays = (text: string): string =>
  text
    .replaceAll(
      /([\d一两二三四五六七八]+)\s*个?(?:周|星期|礼拜)/g,
      (_, weeks: string) => `${toNumber(weeks) * 7}天`,
    )
    // "大货一个半月", but not "质保三个月"
    .replaceAll(
      /(?<=(?:大货|货期|交[期货])[^，,。\n]{0,6}?)([\d一两二三四五六])个(半?)月/g,
      (_, months: string, half: string) => `${toNumber(months) * 30 + (half ? 15 : 0)}天`,
    )
    .replaceAll(
      /(\d+)\s*天(?:[^\d。样]{0,6}(?:[淡旺]季|[忙闲]|平时|高峰|年底|[大小]单|量[大小])[^\d。样]{0,6})(\d+)\s*天/g,
      (_, one: string, other: string) =>
        Number(one) < Number(other) ? `${one}-${other}天` : `${other}-${one}天`,
    );
const BEFORE_CHANGE = patternOf('before change');

/** Reads the company facts, with the pages that contain them. */
export function readCompanyFacts(pages: readonly Page[]): { facts: CompanyFacts; sources: string[] } {
  const found = FACTS.flatMap(({ name, words }) =>
    pages.map(({ path, text }) => {
      const value = words.exec(timesInDays(text.replaceAll(BEFORE_CHANGE, '')))?.[1]?.trim() ?? '';
      return { name, path, value: value.replaceAll(/(?<=\d)(?=\p{sc=Han})|(?<=\p{sc=Han})(?=\d)/gu, ' ') };
    }),
  ).filter(({ value }) => value);
  const matches = found.filter(({ name }, at) => found.findIndex((other) => other.name === name) === at);
  return {
    facts: Object.fromEntries(matches.map(({ name, value }) => [name, value])),
    sources: [...new Set(matches.map(({ path }) => path))],
  };
}

/** The company facts in what the user says. */
export const factsIn = (clauses: readonly string[]): CompanyFacts =>
  readCompanyFacts(clauses.map((text) => ({ path: '', text }))).facts;

/** A buyer's mail that the user has pasted, or words that he quotes: "他说 Can you …?" */
export const RECEIVED_MAIL = patternOf('mail');
export const SIGNED = patternOf('signed');

export const TELLS = patternOf('tells');

/** What the user says himself in a request; also after the mail that he has pasted. */
export const ownClauses = (text: string): string[] =>
  text.split(RECEIVED_MAIL).flatMap((part, at) => {
    // Below the pasted mail stands the answer: "要他自己刷".
    let [isBuyers, isAnswer] = [false, at > 0];
    return partsOf(part).filter((clause, index, all) => {
      isAnswer = TELLS.test(clause) || (isAnswer && !patternOf('asks').test(clause));
      isBuyers =
        !isAnswer &&
        // "最低 3600，要两台" is one offer.
        ((patternOf('buyer').test(clause) &&
          (isBuyers || !index || !/^要[订买拿]?[\d一两二三四五十]/.test(clause))) ||
          // "客户说太短了，线也开了，回他……"
          (isBuyers && all.slice(index).some((one) => patternOf('begins').test(one))) ||
          (isBuyers && patternOf('goes on').test(clause) && !patternOf('own').test(clause)));
      return !isBuyers && !/^(?:怎么|如何|咋)[回答]|^帮我[^，]{0,4}一下$/.test(clause);
    });
  });

/** What a price can be for. */
export const UNIT_OF_PRICE = patternOf('unit of price').source;
const PRICE = patternOf('price');
export function priceIn(text: string): Pick<CompanyFacts, 'price' | 'unit'> {
  const [, unitBefore, named, unitAfter = unitBefore, price = named, unit = unitAfter] =
    PRICE.exec(text.replaceAll(/(?:USD|\$)\s*(\d[\d.]*)/gi, '$1 USD')) ?? [];
  const english = amountInEnglish(`1${unit ?? '件'}`)?.replace(/^1 /, '') ?? 'pc';
  return price ? { price, ...(english === 'pc' ? {} : { unit: `per ${english}` }) } : {};
}

export const PER_VARIANT = patternOf('per variant');

const AMOUNT = patternOf('amount');
/** A trade with the terms that a request states: "MOQ 500个，交期 25 天". */
export function withStatedFacts(trade: Trade, text: string): Trade {
  const own = ownClauses(timesInDays(text));
  const clauses = own
    .filter((clause) => !PER_VARIANT.test(clause))
    .map((clause) => clause.replace(/最[低少](?=\D{0,2}\d)/, '起订'));
  const { moq, sampleDays, leadDays } = factsIn(clauses);
  const payment = own
    .filter((clause) => /定金|订金|预付|尾款|余款|付\D{0,6}\d+\s*%|\d\s*%.{0,6}付/.test(clause))
    .join('，');
  // The user's own amounts are no order.
  const asked = own.reduce((rest, clause) => rest.replace(clause, ''), text);
  const inFigures = asked.replaceAll(/[两三四五六七八九十]+(?=[台套吨])/g, (count) =>
    String(toNumber(count)),
  );
  const [amount] = AMOUNT.exec(inFigures) ?? [];
  const price = priceIn(own.join('，'));
  // A new price replaces earlier ones.
  const earlier = trade.statements.filter((clause) => !price.price || !priceIn(clause).price);
  const facts = onlyKnown({
    moq,
    sampleDays,
    leadDays,
    payment,
    ...price,
    term: deliveryTermIn(text),
    amount,
  });
  return { ...trade, facts: { ...trade.facts, ...facts }, statements: [...new Set([...own, ...earlier])] };
}

/** How certificates are spelled, standards with # for their number. The last line has audits. */
const CERTIFICATE_NAMES = certificates.match(/\S+/g)!.map((name) => name.replace('_', ' '));
const plain = (name: string): string => name.toLowerCase().replaceAll(/[\s-]/g, '');
export const CERTIFICATES = new RegExp(
  String.raw`\b(?:${CERTIFICATE_NAMES.toSorted((one, other) => other.length - one.length)
    .map((name) => name.replaceAll(/[.+]/g, String.raw`\$&`).replaceAll(/[ -]/g, '[ -]?'))
    .join('|')
    .replaceAll('#', String.raw`[A-Z]?\d+(?:[.-]\d+)*[A-Z]?`)}|[a-z]{2,8}(?= ?(?:认证|证书)))(?![a-z\d])`,
  'gi',
);
/** Whether a certificate is the result of an audit: BSCI. */
export const isAudit = (name: string): boolean => certificates.trim().split('\n').at(-1)!.includes(name);
export const UNFINISHED = patternOf('unfinished');

/** "OEKO-TEX" for "Oeko-tex", "ISO 9001" for "iso9001". */
const spell = (name: string): string =>
  CERTIFICATE_NAMES.find((one) => plain(one) === plain(name).replace(/^oeko$/, 'oekotex')) ??
  name.toUpperCase().replace(/(?<=[A-Z]{2})[ -]?(?=\d)/, ' ');

/** The certificates that a text mentions, split into available and pending ones. */
export function findCertificates(text: string): { held: string[]; pending: string[] } {
  const [held, pending, none] = [new Set<string>(), new Set<string>(), new Set<string>()];
  const named = text.replaceAll(/犹太(?:洁食)?(?!人)/g, ' Kosher ').replaceAll('清真', ' Halal ');
  for (const clause of named.split(/[，,。；;、\n|]|(?<=[有了过])\s+/)) {
    const names = (clause.match(CERTIFICATES) ?? []).filter(
      // "We reach customers in …"
      (name) => /[A-Z]{2}/.test(name) || spell(name) === name || /\p{sc=Han}/u.test(clause),
    );
    const kind = /没有|不是|过期/.test(clause) ? none : UNFINISHED.test(clause) ? pending : held;
    for (const name of names) kind.add(spell(name));
  }
  return { held: [...held].filter((name) => !pending.has(name) && !none.has(name)), pending: [...pending] };
}
