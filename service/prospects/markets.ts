import { rowsOf } from '../core';
import marketLines from './markets.txt?raw';

/** Words from which companies and contacts of a country are invented. */
export interface Market {
  code: string;
  name: string;
  cities: string[];
  port: string;
  roots: string[];
  trades: string[];
  form: string;
  people: string[];
  dial: string;
}

const regionNames = new Intl.DisplayNames('zh-CN', { type: 'region' });
const nameOf = (code: string): string =>
  code === 'AE' ? '阿联酋' : (regionNames.of(code) ?? code).replace(/特别行政区$/, '');

/** Names for the countries whose line has none of its own. */
const USUAL =
  'Northgate, Blue Harbour, Silverline, Eastfield, Summit, Evergreen, Bright Star, Riverside, Golden Leaf | Trading, Imports, Distribution, Supply | Co. Ltd | Alex Novak, Maria Santos, Daniel Kim, Sara Haddad, Ivan Petrov, Laura Bennett, Omar Rahman, Nina Kovac, Peter Lindqvist, Grace Tan, Victor Moreau, Elena Costa, Samuel Okoye';

/** Reads lines with country code, dialling code, port and cities; then names, trades and form of companies, and people. */
const readMarkets = (lines: string): Market[] =>
  lines.split('\n').map((line) => {
    const [, code = '', dial = '', port = '', places = '', names = USUAL] =
      /^(\w+) (\d+) (.+?): ([^|]*?)(?: \| (.*))?$/.exec(line) ?? [];
    const [roots = [], trades = [], [form = ''] = [], people = []] = names
      .split(' | ')
      .map((list) => list.split(/, (?!Ltd)/));
    const cities = places.split(', ');
    return { code, name: nameOf(code), dial: `+${dial}`, port, cities, roots, trades, form, people };
  });

/** The countries with companies of their own kind, then all others. */
const [usual = '', others = '', regions = ''] = marketLines.split('\n\n');
export const MARKETS: Market[] = readMarkets(usual);
const ALL_MARKETS = [...MARKETS, ...readMarkets(others)];
/** Longer names first: "印度尼西亚" must not match "印度". */
const BY_LENGTH = ALL_MARKETS.toSorted((a, b) => b.name.length - a.name.length);
const REGIONS = rowsOf(regions).map(([name = '', codes = '']) => ({ name, codes: codes.split(' ') }));

const marketByCode = (code: string) => ALL_MARKETS.find((one) => one.code === code.toUpperCase());
export const marketOfCountry = (code: string): Market => marketByCode(code) ?? MARKETS[0]!;
/** A country's Chinese name by its two-letter code. */
export const countryName = (code: string): string =>
  marketByCode(code)?.name ?? (/^[a-z]{2}$/i.test(code) ? nameOf(code.toUpperCase()) : code);

/** The countries that a text names, in its order. A region such as "北欧" stands for the first `most` of its countries. */
export function findMarkets(text: string, most = 3): Market[] {
  const places: [at: number, markets: Market[]][] = [];
  let rest = text;
  const take = (name: string, markets: Market[]) => {
    const at = rest.indexOf(name);
    if (at < 0) return;
    places.push([at, markets]);
    rest = rest.replaceAll(name, ' '.repeat(name.length));
  };
  for (const market of BY_LENGTH) take(market.name, [market]);
  for (const { name, codes } of REGIONS) take(name, codes.slice(0, most).map(marketOfCountry));
  return [...new Set(places.toSorted(([a], [b]) => a - b).flatMap(([, markets]) => markets))];
}
