import { inventCustoms } from '../../prospects/invent';
import { findMarkets, marketOfCountry, MARKETS } from '../../prospects/markets';
import type { CustomsRecord, ProspectCompany } from '../../prospects/records';
import { companyNamedIn, resolveTopic, type Topic } from '../../prospects/topic';
import { goodsAskedAbout } from '../../trade/find-goods';
import { offerTo, type Offer } from '../../trade/offer';
import type { ScriptInput } from './script';

/** The company that the user means, with its market and goods. It is invented if he has none of that name. */
export const findTopic = (input: ScriptInput): Topic =>
  resolveTopic({
    ...input,
    quoted: input.quotes[0],
    fallbackName: input.lastCompany,
    newId: (name) => input.newId('company', name),
  });

/** The company to write to, what the user offers it, and what it is known to buy. */
export function findOffer(input: ScriptInput): Pick<Topic, 'company'> & Offer {
  const { trade, text } = input;
  const { company, product } = findTopic(input);
  if (trade.isExample) return { company, product, bought: product };
  const named = trade.goods.find(({ name }) => text.includes(name));
  // Nothing is known of a company that the user does not have.
  const offer = input.findCompany(company.display_name)
    ? offerTo(company, trade)
    : { product: trade.goods[0] };
  return { company, ...offer, ...(named ? { product: named } : {}) };
}

/** Whether the text, a quote or the chat before it tells which company the user means. */
export const isCompanyKnown = ({ text, quotes, lastCompany }: ScriptInput): boolean =>
  Boolean(quotes.length || lastCompany || companyNamedIn(text));

/** First name to greet in a mail: the contact named in the text, else the company's first contact. */
export function firstNameToGreet({ key_contact }: ProspectCompany, text: string): string {
  const names = key_contact.map(({ name }) => name.split(' ')[0] ?? name);
  return names.find((name) => text.includes(name)) ?? names[0] ?? 'there';
}

/** Number of imports in the last year; a default for companies that the user added without customs records. */
export const importsLastYear = ({
  trade_presence: [trade],
}: Pick<ProspectCompany, 'trade_presence'>): number => trade?.total ?? 12;

const VERDICTS = {
  p1: '与你的产品匹配度高，值得优先跟进。',
  p2: '与你的产品相关，可以常规跟进。',
  p3: '目前需求不明显，先观察，有新的进口记录再联系。',
};
/** How well a company matches the user's goods. */
export const verdictOn = ({ priority }: Pick<ProspectCompany, 'priority'>): string =>
  VERDICTS[priority ?? 'p2'];

/** The customs records counted by `importsLastYear`. */
export function recordsLastYear({ company, market, product }: Topic, time: string) {
  const count = importsLastYear(company);
  return inventCustoms({ company, market, product, count, time, every: Math.min(11, 340 / count) });
}

/** Counts equal names, the most frequent first. */
export const countNames = (names: readonly string[]): { name: string; count: number }[] =>
  [...new Set(names)]
    .map((name) => ({ name, count: names.filter((one) => one === name).length }))
    .toSorted((one, other) => other.count - one.count);
/** The suppliers in customs records with their number of records, the largest first. */
export const suppliersIn = (records: readonly CustomsRecord[]) =>
  countNames(records.map(({ exporter }) => exporter));

/** Sorts by number of imports, since follow-up actions start with the first company. */
export const sortByImports = (companies: readonly ProspectCompany[]): ProspectCompany[] =>
  companies.toSorted((one, other) => importsLastYear(other) - importsLastYear(one));

/** The market and goods named in a request; defaults to the market of the companies before it, and to the user's own trade. */
export const marketAndGoods = ({ text, trade, companies: [company] }: ScriptInput) => ({
  market:
    findMarkets(text)[0] ??
    (company ? marketOfCountry(company.country_code) : (trade.markets[0] ?? MARKETS[0]!)),
  product: goodsAskedAbout(text) ?? trade.goods[0],
});

/** The companies that the user means. One that he does not have is invented. */
export function chooseCompanies(input: ScriptInput): ProspectCompany[] {
  const name = companyNamedIn(input.text);
  const isOther = name && !input.quotes.length && !input.findCompany(name);
  return input.companies.length && !isOther ? input.companies : [findTopic(input).company];
}
