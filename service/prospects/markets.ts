import { rowsOf } from '../outreach/texts/sentence';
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

const [inChinese, inEnglish] = ['zh-CN', 'en'].map((language) => {
  const names = new Intl.DisplayNames(language, { type: 'region' });
  return (code: string) => names.of(code) ?? code;
}) as [(code: string) => string, (code: string) => string];

/** Names for the countries whose line has none of its own. */
const USUAL =
  'Northgate, Blue Harbour, Silverline, Eastfield, Summit, Evergreen, Bright Star, Riverside, Golden Leaf | Trading, Imports, Distribution, Supply | Co. Ltd | Alex Novak, Maria Santos, Daniel Kim, Sara Haddad, Ivan Petrov, Laura Bennett, Omar Rahman, Nina Kovac, Peter Lindqvist, Grace Tan, Victor Moreau, Elena Costa, Samuel Okoye';

/** Reads lines with country code, dialling code, port and cities; then names, trades and form of companies, and people. */
const readMarkets = (lines: string): Market[] =>
  lines
    .trim()
    .split('\n')
    .map((line) => {
      const [, code = '', dial = '', port = '', places = '', names = USUAL] =
        /^(\w+) (\d+) (.+?): ([^|]*?)(?: \| (.*))?$/.exec(line) ?? [];
      const [roots = [], trades = [], [form = ''] = [], people = []] = names
        .split(' | ')
        .map((list) => list.split(/, (?!Ltd)/));
      const cities = places.split(', ');
      const name = code === 'AE' ? '阿联酋' : inChinese(code).replace(/特别行政区$/, '');
      return { code, name, dial: `+${dial}`, port, cities, roots, trades, form, people };
    });

/** The countries with companies of their own kind, then all others. */
const [usual = '', others = '', regions = '', towns = ''] = marketLines.split('\n\n');
export const MARKETS: Market[] = readMarkets(usual);
const ALL_MARKETS = [...MARKETS, ...readMarkets(others)];

/** Other names of markets; a region stands for several countries, the most important first. */
const REGIONS = rowsOf(regions).map(([words = '', codes = '']) => [new RegExp(words), codes] as const);
/** The codes of all countries of the regions that a text names. */
export const countriesOfRegions = (text: string): string[][] =>
  REGIONS.flatMap(([words, codes]) => (words.test(text) ? [codes.split(' ')] : []));
/** Cities with their Chinese names and how addresses spell them. */
const CITIES = Array.from(towns.matchAll(/^(..) (.+)$/gm)).flatMap(([, code = '', list = '']) =>
  Array.from(list.matchAll(/([^\s,]+) ([^,]+)/g), ([, name = '', city = '']) => ({ name, city, code })),
);
export const citiesIn = (text: string) => CITIES.filter(({ name }) => text.includes(name));
const SHORT_NAMES: Record<string, string> = Object.fromEntries(
  'SA沙特 ID印尼 AU澳洲 AE迪拜 BD孟加拉 DO多米尼加 BA波黑 CD刚果 HK香港 MO澳门 PS巴勒斯坦 MY马来 KZ哈萨克 UZ乌兹别克 KG吉尔吉斯 TJ塔吉克 TM土库曼'
    .split(' ')
    .map((one) => [one.slice(0, 2), one.slice(2)]),
);
const NAMES = ALL_MARKETS.flatMap((one) =>
  [one.name, inChinese(one.code), inEnglish(one.code), SHORT_NAMES[one.code] ?? one.name].map((name) => ({
    name,
    one,
  })),
)
  // Longer names first: "印度尼西亚" must not match "印度".
  .toSorted((a, b) => b.name.length - a.name.length);

/** Goods and a province that are named after countries. */
const NO_MARKET =
  /内蒙古|蒙古包|意大利面(?![料粉包膜])|瑞士[刀卷]|荷兰(?:豆|锅(?!炉))|巴拿马帽|土耳其(?:浴巾|烤肉)|越南春卷|非洲鼓|埃及棉|法国号|北欧风|汉堡[包盒纸肉胚机排]|罗马[帘柱杆伞]|利马豆/g;

/**
 * The markets named in a text, in their order, also by a city. A region stands for its `most` important ones, apart from the `excluded`;
 * with one of its countries, it only tells where that is.
 */
export function findMarkets(text: string, excluded: readonly Market[] = [], most = 3): Market[] {
  const places = new Map<Market, number>();
  let rest = text.replaceAll(NO_MARKET, (name) => ' '.repeat(name.length));
  for (const { name, one } of NAMES) {
    const at = rest.indexOf(name);
    if (at < 0) continue;
    places.set(one, Math.min(at, places.get(one) ?? at));
    rest = rest.replaceAll(name, ' '.repeat(name.length));
  }
  for (const { name, code } of citiesIn(rest)) {
    const one = marketOfCountry(code);
    if (!places.has(one)) places.set(one, rest.indexOf(name));
  }
  const named = [...places].toSorted(([, a], [, b]) => a - b).map(([one]) => one);
  const inRegions = countriesOfRegions(rest)
    .map((codes) => codes.map(marketOfCountry))
    .filter((region) => !region.some((one) => named.includes(one)))
    // "非洲的，西非最好"
    .filter((region, _, all) => !all.some((one) => one.length < region.length && region.includes(one[0]!)))
    .flatMap((region) => region.filter((one) => !excluded.includes(one)).slice(0, most));
  return [...new Set([...named.filter((one) => !excluded.includes(one)), ...inRegions])];
}

/** A market, or the part of it with the cities that a text names, or without the `excluded` ones: "汉堡", "德国（除了汉堡）". */
export function partOf(market: Market, text: string, excluded: string): Market {
  const [named = [], left = []] = [text, excluded].map((words) =>
    citiesIn(words).filter(({ code }) => code === market.code),
  );
  const names = (named.length ? named : left).map(({ name }) => name).join('、');
  if (named.length) return { ...market, name: names, cities: named.map(({ city }) => city) };
  const cities = market.cities.filter((one) => !left.some(({ city }) => city === one));
  return left.length && cities.length
    ? { ...market, name: `${market.name}（除了${names}）`, cities }
    : market;
}

/** Tells which companies are in the cities that a text names, else in its countries; undefined if it names none. */
export function placeTest(text: string) {
  const places = citiesIn(text).map(({ city }) => city);
  const codes = places.length ? [] : findMarkets(text).map(({ code }) => code);
  if (!places.length && !codes.length) return undefined;
  return (company: { location: string; country_code: string }): boolean =>
    codes.includes(company.country_code) || places.some((city) => company.location.startsWith(city));
}

// Many questions are about the banks and the port of 香港.
const ANY_NAME = new RegExp(
  `(?!${NO_MARKET.source})(?:${[
    ...NAMES.filter(({ one }) => one.code !== 'HK').map(({ name }) =>
      /^\w/.test(name) ? `\\b${name}\\b` : name,
    ),
    ...REGIONS.map(([words]) => words.source),
    ...CITIES.map(({ name }) => name),
  ].join('|')})`,
  'gi',
);
/** Removes the names of markets and their cities from a text, or puts another place there. */
export const withoutPlaces = (text: string, other = ' '): string => text.replaceAll(ANY_NAME, other);

const marketByCode = (code: string) => ALL_MARKETS.find((one) => one.code === code.toUpperCase());
export const marketOfCountry = (code: string): Market => marketByCode(code) ?? (MARKETS[0] as Market);

/** A country's Chinese name by its two-letter code. */
export const countryName = (code: string): string =>
  marketByCode(code)?.name ?? (/^[a-z]{2}$/i.test(code) ? inChinese(code.toUpperCase()) : code);
