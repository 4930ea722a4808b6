import { recordOrEmpty } from '../../core';
import type { AgentRecord } from '../../agents/records';
import { countriesOfRegions, countryName, findMarkets } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import { goodsOf, type Product } from '../../trade/goods';
import { isCategory } from '../../trade/offer';

const EXCLUDED = /(?:不(?:要|做|含|包括|考虑|联系)|排除|除了?|避开)[^，,。；;\n]*/g;

const countriesIn = (text: string): string[] => [
  ...findMarkets(text).map(({ code }) => code),
  ...countriesOfRegions(text).flat(),
];

/** The smallest and the largest number of employees: "11-50", "员工 11 到 200 人", "5000+". */
function staffIn(text: string): [from: number, to: number] | undefined {
  const [, from, to] =
    /(\d+)\s*(?:人\s*)?(?:[-–~～至到]\s*(\d+)|\+|人?以上)/.exec(text.replaceAll(',', '')) ?? [];
  return from ? [Number(from), to ? Number(to) : Infinity] : undefined;
}

/** Whether two names of goods share two adjacent signs: "折叠露营桌" and "露营椅". */
const areRelated = (one: string, other: string): boolean =>
  one.length < 2 ||
  Array.from({ length: one.length - 1 }, (_, at) => one.slice(at, at + 2)).some((pair) =>
    other.includes(pair),
  );

/**
 * Tests whether a company buys goods, lies in a country and has a size that the assistant's target profile names. What the profile
 * does not mention, or is not known of the company, excludes nothing.
 */
export function targetProfileOf(
  { prompt_slots }: Pick<AgentRecord, 'prompt_slots'>,
  ownGoods: readonly Product[] = [],
): (company: ProspectCompany) => boolean {
  const { target_profile_description, targeting, target_products } = recordOrEmpty(prompt_slots['prospect']);
  const targets = Array.isArray(target_products) ? target_products.map(String) : [];
  const products = targets.length ? targets : ownGoods.map(({ name }) => name);
  const text = typeof target_profile_description === 'string' ? target_profile_description : '';
  const { countries } = recordOrEmpty(targeting);
  const [wish, exclusion] = [text.replaceAll(EXCLUDED, ''), (text.match(EXCLUDED) ?? []).join('\n')];
  const excluded = new Set(countriesIn(exclusion));
  const wanted = new Set([
    ...countriesIn(wish),
    ...(Array.isArray(countries) ? countries.map((code) => String(code).toUpperCase()) : []),
  ]);
  const staff = staffIn(/(?:员工|规模|人数)[^，,。；;\n]*/.exec(text)?.[0] ?? '');
  return (company) => {
    const { country_code, employees } = company;
    const goods = products.length ? goodsOf(company)?.name : undefined;
    if (goods && !isCategory(goods) && ![...products, wish].some((one) => areRelated(one, goods)))
      return false;
    const [country, size] = [country_code.toUpperCase(), staffIn(employees)];
    const isWanted = !country || !wanted.size || wanted.has(country) || wish.includes(countryName(country));
    const hasSize = !staff || !size || (size[0] <= staff[1] && size[1] >= staff[0]);
    return isWanted && hasSize && !excluded.has(country);
  };
}

/** Why a company fits, from what is known about it. */
export function reasonFor({ country_code, industry, employees, key_contact }: ProspectCompany): string {
  const buyer = key_contact.find(({ email }) => email.includes('@'));
  return [
    [country_code && countryName(country_code), industry].filter(Boolean).join('的') || '有可用的联系邮箱',
    employees && `员工 ${employees} 人`,
    buyer && `可以联系 ${[buyer.name, buyer.title].filter(Boolean).join('，')}`,
  ]
    .filter(Boolean)
    .join('；');
}
