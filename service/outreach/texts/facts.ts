import { SALES_TEAM, type Trade } from '../../trade/example';
import { readClaims } from '../../trade/claims';
import { findCertificates, withStatedFacts } from '../../trade/company-facts';
import { COMPANY, SENDER } from '../../trade/english-names';
import { companyNameInEnglish } from '../../trade/names-in-english';
import { englishName, isLatin, listInEnglish, UNNAMED } from '../../trade/goods';
import { amountInEnglish, cityOf } from '../../trade/sentences';
import { dollars, readPrice, writePrices } from './prices';
import { fill, type Sentence, type Values } from './sentence';

/** What the user can have added to a mail from the company's profile. */
export interface Fact {
  name: string;
  /** How users call it. */
  words: RegExp;
  sentence: Sentence;
  /** Undefined when the profile does not contain it, or only in words that cannot be written in English. */
  read(trade: Trade): Values | undefined;
}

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

/** The lines below "Best regards". */
export const signatureOf = (trade: Trade): string =>
  [trade.sender, companyInEnglish(trade)].filter(Boolean).join('\n');

/** What the user must be asked for a complete signature. */
export const missingInSignature = (trade: Trade): string[] => [
  ...(trade.sender === SALES_TEAM ? [SENDER] : []),
  ...(companyInEnglish(trade) ? [] : [COMPANY]),
];

/** The others are audits. */
const isCertificate = (name: string): boolean => !/BSCI|SEDEX/i.test(name);

export const FACTS: readonly Fact[] = [
  {
    name: '产品',
    words: /产品|品名|品类|商品/,
    sentence: ['We make {goods}.', '我们生产{goods}。'],
    read: ({ goods, isExample }) => {
      const names = goods.map((one) => englishName(one, goods)).filter((name) => name !== UNNAMED);
      return isExample ? undefined : valueOf('goods', listInEnglish([...new Set(names)].slice(0, 3)));
    },
  },
  {
    name: '姓名',
    words: /名字|姓名|我是谁/,
    sentence: ['My name is {name}.', '我是 {name}。'],
    read: ({ sender }) => (sender === SALES_TEAM ? undefined : valueOf('name', sender)),
  },
  {
    name: '公司名',
    words: /公司名|公司全称|我们公司叫/,
    sentence: ['I work for {company}.', '我来自 {company}。'],
    read: (trade) => valueOf('company', companyInEnglish(trade)),
  },
  {
    name: '起订量',
    words: /起订量?|\d[^\d，,]{1,3}起(?:订|批|$|[，,])|起定量|最小订单|MOQ|minimum (?:order|quantity)/i,
    sentence: ['Our minimum order is {amount}.', '起订量 {amount}。'],
    read: ({ facts }) => valueOf('amount', amountInEnglish(facts.moq ?? '')),
  },
  {
    name: '单价',
    words: /单价|价格(?![有很更优便实低合表])|\d\s*(?:美[元金]|刀|USD)|(?:USD|\$)\s*\d/i,
    sentence: ['Our price is USD {price} {unit}{term}.', '{unit} {price} 美元{term}。'],
    read: ({ facts: { price, unit = 'each', term } }) =>
      price ? { price: dollars(price), unit, term: term ? `, ${term}` : '' } : undefined,
  },
  {
    name: '交期',
    words:
      /交期|交货|大货|货期|生产周期|工期|(?:lead|delivery|production) time|(?:^|[,，])\s*\d+ ?(?:天|days)\s*(?:[,，]|$)/i,
    sentence: ['Our lead time is {days}.', '交期 {days}。'],
    read: ({ facts }) => daysOf(facts.leadDays),
  },
  {
    name: '打样时间',
    words: /^(?!.*(?:免费|free)).*(?:打样|出样|寄样|样品(?:时间|.*[天快久])|samples?\b)/is,
    sentence: ['Samples leave within {days}.', '样品 {days}内寄出。'],
    read: ({ facts }) => daysOf(facts.sampleDays),
  },
  {
    name: '认证',
    words: /认证|证书|资质|certificat|test reports?/i,
    sentence: ['We hold {certificates} certificates.', '我们有 {certificates} 证书。'],
    read: ({ certificates: { held } }) =>
      valueOf('certificates', listInEnglish(held.filter(isCertificate).slice(0, 3))),
  },
  {
    name: '付款方式',
    words: /付款|账期|定金|订金|预付|尾款|余款|提单|付\s*\d+\s*%|payment terms/i,
    sentence: ['We ask for a {percent}% deposit and the balance {rest}.', '定金 {percent}%，余款{rest}。'],
    read: ({ facts }) => paymentOf(facts.payment),
  },
  {
    name: '月产能',
    words: /产能|产量/,
    sentence: ['We can make {amount} per month.', '月产能 {amount}。'],
    read: ({ facts }) =>
      facts.capacity?.startsWith('月') ? valueOf('amount', amountInEnglish(facts.capacity)) : undefined,
  },
  {
    name: '成立时间',
    words: /成立|创立|建厂|历史|经验/,
    sentence: ['Our company was founded in {year}.', '公司成立于 {year} 年。'],
    read: ({ facts }) => valueOf('year', facts.founded),
  },
  {
    name: '员工人数',
    words: /员工|人数|规模/,
    sentence: ['Our factory has {count} employees.', '工厂有 {count} 名员工。'],
    read: ({ facts }) => valueOf('count', facts.employees),
  },
  {
    name: '工厂所在地',
    words: /产地|地址|所在地|哪个城市|在哪/,
    sentence: ['Our factory is in {city}.', '工厂在{city}。'],
    read: (trade) => (trade.facts.city && cityOf(trade) !== 'China' ? { city: cityOf(trade) } : undefined),
  },
];

/** Whether a sentence says the same with other values. */
export const sameAs = (template: string) => {
  const [start = '', end = ''] = template.split(/\{.*\}/);
  return (sentence: string) => sentence.startsWith(start) && sentence.endsWith(end);
};

/** Whether an English sentence tells one of these facts. */
export const isFact = (sentence: string): boolean =>
  FACTS.some(({ sentence: [template] }) => sameAs(template)(sentence));

/** The facts that a text names, apart from those that every mail has. */
export const termsIn = (text: string): Fact[] =>
  FACTS.filter(({ name, words }) => !/^(?:产品|姓名|公司名)$/.test(name) && words.test(text));

/** A trade with only the facts that a text states, and all its certificates. */
export function statedIn(text: string, trade: Trade): Trade {
  const { held, pending } = findCertificates(text);
  const certificates = { held: [...new Set([...held, ...trade.certificates.held])], pending };
  return withStatedFacts({ ...trade, facts: {}, certificates }, text);
}

const fillFact = (template: string, values: Values | undefined) => values && fill(template, values);

/** A fact as the user has stated it, else as his profile has it. */
export function factInEnglish({ name, sentence: [template], read }: Fact, trade: Trade): string | undefined {
  if (name === '单价') {
    const prices = trade.statements.flatMap((clause) => readPrice(clause, trade) ?? []);
    // One without its goods would be a price of all.
    return prices.every(({ english }) => english)
      ? writePrices(prices, trade.facts.term).join(' ') || fillFact(template, read(trade))
      : undefined;
  }
  const sentence = fillFact(template, read(trade));
  // These stand in several clauses.
  if (sentence && /付款方式|认证/.test(name)) return sentence;
  const stated = readClaims(trade.statements, trade).flatMap(({ english }) => english ?? []);
  return stated.find(sameAs(template)) ?? sentence;
}

/** What the profile says about the subjects that a text names, as English sentences. */
export const factsInEnglish = (text: string, trade: Trade): string[] =>
  termsIn(text).flatMap((fact) => factInEnglish(fact, trade) ?? []);
