import { letterSum } from '../core';
import { goodsOf, type Goods } from '../trade/goods';
import { inventCompany } from './invent';
import { marketOfCountry, MARKETS, type Market } from './markets';
import type { ProspectCompany } from './records';

/** A company, with the market and goods that texts about it name. */
export interface Topic {
  company: ProspectCompany;
  market: Market;
  goods: Goods;
}

/** A name of at least two words in Latin letters: "Muster GmbH". */
const NAME = /\p{Lu}[\p{Script=Latin}\d.'-]*(?: (?:& )?\(?[\p{Script=Latin}\d./()'-]+)+/u;
export const companyNamedIn = (text: string): string | undefined => NAME.exec(text)?.[0];

/** The companies that a text means by the beginning of a name, else by somebody who works there: "Weserland", "Jonas". */
export function companiesMeantIn(text: string, companies: readonly ProspectCompany[]): ProspectCompany[] {
  const phrases = text.toLowerCase().split(/[^\p{Script=Latin}\d.&'() -]+/u);
  const said = new Set(phrases.map((words) => words.trim()).filter(({ length }) => length > 2));
  const isSaid = (names: readonly string[]) => names.some((name) => said.has(name.toLowerCase()));
  const named = companies.filter(({ display_name }) => {
    const words = display_name.split(' ');
    return isSaid(words.map((_, at) => words.slice(0, at + 1).join(' ')));
  });
  return named.length
    ? named
    : companies.filter((one) => one.key_contact.some(({ name }) => isSaid([name, ...name.split(' ')])));
}

export const topicAbout = (company: ProspectCompany, goods: Goods): Topic => ({
  company,
  market: marketOfCountry(company.country_code),
  goods: goodsOf(company) ?? goods,
});

/** Invents a company that the user does not have from its name, so that everyone gets the same data. */
export function inventTopic(name: string, goods: Goods, id: number, user_id: string, time: string): Topic {
  const market = MARKETS.find(({ form }) => name.endsWith(form)) ?? MARKETS[0]!;
  const company = inventCompany({ id, user_id, market, goods, number: letterSum(name), time, name });
  return { company, market, goods };
}
