import { patternOf } from '../../edit-requests/patterns';
import { SALES_TEAM, type Trade } from '../../trade/example';
import { claimInEnglish, readClaims } from '../../trade/claims';
import { findCertificates, isAudit, withStatedFacts } from '../../trade/company-facts';
import { COMPANY, SENDER } from '../../trade/english-names';
import { companyNameInEnglish } from '../../trade/names-in-english';
import { englishName, isLatin, listInEnglish, UNNAMED } from '../../trade/goods';
import { amountInEnglish, cityOf } from '../../trade/sentences';
import lines from './facts.txt?raw';
import { dollars, readPrice, writePrices } from './prices';
import { fill, rowsOf, type Sentence, type Values } from './sentence';

const valueOf = (name: string, value: string | undefined): Values | undefined =>
  value && isLatin(value) ? { [name]: value } : undefined;
const daysOf = (days: string | undefined) =>
  valueOf('days', days && `${days.replace(/\s*[-至到~–]\s*/, '–')} days`);

function paymentOf(text = ''): Values | undefined {
  const [, percent] =
    /(\d+)\s*%\s*(?:的)?(?:定金|订金|预付|deposit|in advance)/i.exec(text) ??
    /(?:定金|订金|预付)\s*(\d+)\s*%/.exec(text) ??
    [];
  const rest = /提单|单据|documents|B\/L/i.test(text)
    ? 'against a copy of the bill of lading'
    : /[发出]货前|装船前|before ship/i.test(text)
      ? 'before shipment'
      : '';
  return percent && rest ? { percent, rest } : undefined;
}

/** The company's name in Latin letters. */
export const companyInEnglish = ({ company, facts }: Trade): string =>
  facts.english ?? (isLatin(company) ? company : companyNameInEnglish(company));

/** The lines below "Best regards": the names that are known of the sender and his company. */
export const signatureOf = (trade: Trade): string =>
  [trade.sender, companyInEnglish(trade)].filter((name) => name && name !== SALES_TEAM).join('\n') ||
  SALES_TEAM;

/** What the user must be asked for a complete signature. */
export const missingInSignature = (trade: Trade): string[] => [
  ...(trade.sender === SALES_TEAM ? [SENDER] : []),
  ...(companyInEnglish(trade) ? [] : [COMPANY]),
];

export const ASK_FOR_NAMES =
  '写邮件要署名，还差你或公司的英文名。说一句就行：“署名用 Lily Chen，公司英文名是 Bright Harbor Co., Ltd.”';
/** Asks below a mail for the names in its signature that are missing, or that were written in Pinyin. */
export function askForNames(trade: Trade): string[] {
  const company = trade.facts.english || isLatin(trade.company) ? '' : companyInEnglish(trade);
  return [
    missingInSignature(trade).length ? ASK_FOR_NAMES : '',
    company && `公司的英文名 ${company} 是按拼音写的，不对的话，说“公司英文名是……”。`,
  ];
}

const MAX_CERTIFICATES = 4;
/** The certificates that the user calls so, test reports ("有LFGB检测报告"), or audits. */
function heldAs(kind: '认证' | '检测报告' | '验厂', { certificates: { held }, statements }: Trade): string[] {
  const reports = findCertificates(statements.filter((one) => /报告(?!.*证)/.test(one)).join('\n')).held;
  return held.filter((one) => kind === (isAudit(one) ? '验厂' : reports.includes(one) ? '检测报告' : '认证'));
}

/** The values of each fact in `facts.txt`; undefined when the profile does not contain it, or only in words that cannot be written in English. */
const READ: Record<string, (trade: Trade) => Values | undefined> = {
  产品({ goods, isExample }) {
    const names = goods.map((one) => englishName(one, goods)).filter((name) => name !== UNNAMED);
    return isExample ? undefined : valueOf('goods', listInEnglish([...new Set(names)].slice(0, 3)));
  },
  姓名: ({ sender }) => (sender === SALES_TEAM ? undefined : valueOf('name', sender)),
  公司名: (trade) => valueOf('company', companyInEnglish(trade)),
  起订量: ({ facts }) => valueOf('amount', amountInEnglish(facts.moq ?? '')),
  单价: ({ facts: { price, unit = 'each', term } }) =>
    price ? { price: dollars(price), unit, term: term ? `, ${term}` : '' } : undefined,
  交期: ({ facts }) => daysOf(facts.leadDays),
  打样时间: ({ facts }) => daysOf(facts.sampleDays),
  认证: (trade) => valueOf('certificates', listInEnglish(heldAs('认证', trade).slice(0, MAX_CERTIFICATES))),
  检测报告(trade) {
    const names = heldAs('检测报告', trade).map((one) => `${/^[AEFILMNOX]/.test(one) ? 'an' : 'a'} ${one}`);
    return valueOf('reports', listInEnglish(names));
  },
  验厂: (trade) => valueOf('audits', listInEnglish(heldAs('验厂', trade))),
  付款方式: ({ facts }) => paymentOf(facts.payment),
  月产能: ({ facts: { capacity = '' } }) =>
    /^(?:[每一]个?)?月/.test(capacity) ? valueOf('amount', amountInEnglish(capacity)) : undefined,
  成立时间: ({ facts }) => valueOf('year', facts.founded),
  员工人数: ({ facts }) => valueOf('count', facts.employees),
  工厂所在地: (trade) =>
    trade.facts.city && cityOf(trade) !== 'China' ? { city: cityOf(trade) } : undefined,
};

/** What the user can have added to a mail from the company's profile: its name, how users call it, and its sentence. */
export const FACTS = rowsOf(lines).map(([name = '', words = '', english = '', chinese = '']) => {
  const sentence: Sentence = [english, chinese];
  return { name, words: new RegExp(words, 'is'), sentence, read: READ[name]! };
});
export type Fact = (typeof FACTS)[number];

/** Whether a sentence says the same with other values. */
export const sameAs = (template: string) => {
  const [start = '', end = ''] = template.split(/\{.*\}/);
  return (sentence: string) => sentence.startsWith(start) && sentence.endsWith(end);
};

/** The fact that an English sentence tells, if any. */
export const factIn = (sentence: string): Fact | undefined =>
  FACTS.find((fact) => fact.name !== '产品' && sameAs(fact.sentence[0])(sentence));

const EMPTY = patternOf('empty');
const HELD = /\b(?:hold|comply|meet|pass|provide|certif\w+|test reports?)\b/g;
/** Names, numbers, goods and other words that tell something, without their endings. */
function tellingWords(sentence: string, goods: string): string[] {
  const text = sentence.replace(`Our ${goods} `, '').toLowerCase().replaceAll(HELD, 'certified');
  const words = text.split(/[,.;:?!]*(?:[ -]|$)/).filter((word) => !EMPTY.test(word));
  return words.map((word) => (/\d/.test(word) ? word : word.slice(0, 5).replace(/s$/, '')));
}
/** Whether a sentence already says what another one does, perhaps with more details. */
export function includesFact(sentence: string, other: string, goods: string): boolean {
  const [all, words] = [tellingWords(sentence, goods), tellingWords(other, goods)];
  const isSameKind = sentence.endsWith('?') === other.endsWith('?');
  const [name] = words.filter((word) => word !== 'certi');
  // "They are soft." is no part of "They have a soft handle."
  const endsWithName = (part: string) =>
    part
      .split(' ')
      .at(-1)!
      .startsWith(name ?? ' ');
  const isEnough =
    name &&
    (words.length > 1 ||
      sentence
        .toLowerCase()
        .split(/[.,]| and /)
        .some(endsWithName));
  return sentence === other || (isSameKind && !!isEnough && words.every((word) => all.includes(word)));
}
/** Sentences without those that another one includes. */
export const withoutRepeated = (sentences: readonly string[], goods: string): string[] =>
  sentences.reduce<string[]>((all, one) => {
    const others = all.filter((other) => !includesFact(one, other, goods));
    return all.some((other) => includesFact(other, one, goods)) ? all : [...others, one];
  }, []);

/** The facts that a text names, apart from those that every mail has. */
export const termsIn = (text: string): Fact[] =>
  FACTS.filter(({ name, words }) => !/^(?:产品|姓名|公司名)$/.test(name) && words.test(text));

/** A trade with only the facts that a text states, and all its certificates. */
export function statedIn(text: string, trade: Trade): Trade {
  const { held, pending } = findCertificates(text);
  const certificates = { held: [...new Set([...held, ...trade.certificates.held])], pending };
  return withStatedFacts({ ...trade, facts: {}, certificates }, text);
}

/** A fact as the user has stated it, else as his profile has it. */
export function factInEnglish({ name, sentence: [template], read }: Fact, trade: Trade): string | undefined {
  const values = read(trade);
  const sentence = values && fill(template, values);
  if (name === '单价') {
    const prices = trade.statements.flatMap((clause) => readPrice(clause, trade) ?? []);
    // One without its goods would be a price of all.
    return prices.every(({ english }) => english)
      ? writePrices(prices, trade.facts.term).join(' ') || sentence
      : undefined;
  }
  // These stand in several clauses.
  if (sentence && /付款方式|认证|报告/.test(name)) return sentence;
  const stated = readClaims(trade.statements, trade).flatMap(({ english }) => english ?? []);
  return stated.find(sameAs(template)) ?? sentence;
}

/** What the profile says about the subjects that a text names, as English sentences. */
export const factsInEnglish = (text: string, trade: Trade): string[] =>
  termsIn(text).flatMap((fact) => factInEnglish(fact, trade) ?? []);

/** What the user has said about a subject, "亮度", as an English sentence: "亮度6500尼特". */
export function saidAbout(subject: string, trade: Trade, isWhole = false): string | undefined {
  if (!/^(?:\p{sc=Han}{2,5}|[A-Za-z]{3,12})$/u.test(subject)) return undefined;
  const clauses = [...new Set([...(trade.notes ?? []), ...trade.statements])];
  // "茶园面积" is in "自己有800亩茶园".
  return [subject, isWhole || /^[A-Z]/i.test(subject) ? subject : subject.slice(0, 2)]
    .flatMap((words) => clauses.filter((clause) => clause.includes(words)))
    .map((clause) => claimInEnglish(clause, trade))
    .find(Boolean);
}
