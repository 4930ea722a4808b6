import { countryFlagNameMap } from '@/prospects/data/country-names';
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

/** A country's Chinese name by its two-letter code. */
export const countryName = (code: string): string => countryFlagNameMap[code.toLowerCase()] ?? code;

const [countries = '', regions = ''] = marketLines.split('\n\n');
const wordsOf = (list = '') => list.split(', ');
/** The countries with companies of their own kind. A line has code, dialling code, port and cities; names, trades and form of companies; people. */
export const MARKETS: Market[] = countries.split('\n').map((line) => {
  const [place = '', roots, trades, form = '', people] = line.split(' | ');
  const [, code = '', dial = '', port = '', cities] = /^(\w+) (\d+) (.+?): (.*)$/.exec(place) ?? [];
  return {
    code,
    name: countryName(code),
    dial: `+${dial}`,
    port,
    cities: wordsOf(cities),
    roots: wordsOf(roots),
    trades: wordsOf(trades),
    form,
    people: wordsOf(people),
  };
});

const englishNames = new Intl.DisplayNames('en', { type: 'region' });
/** Companies of the other countries are named after their country. */
const OTHERS = Object.keys(countryFlagNameMap)
  .map((code) => code.toUpperCase())
  .filter((code) => code !== 'CN' && !MARKETS.some((market) => market.code === code))
  .map((code): Market => {
    const place = englishNames.of(code) ?? code;
    return {
      code,
      name: countryName(code),
      dial: '',
      port: place,
      cities: [place],
      roots: wordsOf(
        'Northgate, Blue Harbour, Silverline, Eastfield, Summit, Evergreen, Bright Star, Riverside',
      ),
      trades: wordsOf('Trading, Imports, Distribution, Supply'),
      form: 'Co. Ltd',
      people: wordsOf(
        'Alex Novak, Maria Santos, Daniel Kim, Sara Haddad, Ivan Petrov, Laura Bennett, Omar Rahman, Nina Kovac, Peter Lindqvist, Grace Tan, Victor Moreau, Elena Costa',
      ),
    };
  });
const ALL_MARKETS = [...MARKETS, ...OTHERS];
/** Longer names first: "印度尼西亚" must not match "印度". */
const BY_LENGTH = ALL_MARKETS.toSorted((a, b) => b.name.length - a.name.length);
const REGIONS = rowsOf(regions).map(([name = '', codes = '']) => ({ name, codes: codes.split(' ') }));

export const marketOfCountry = (code: string): Market =>
  ALL_MARKETS.find((one) => one.code === code.toUpperCase()) ?? MARKETS[0]!;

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

/** The text with something else in place of each country. */
export const replaceCountries = (text: string, by: string): string =>
  findMarkets(text).reduce((rest, { name }) => rest.replaceAll(name, by), text);
