import { DAY, HOUR } from '../core';
import { industryOf, type Goods } from '../trade/goods';
import { countryName, type Market } from './markets';
import { newCompanyDefaults, type KeyContact, type ProspectCompany } from './records';

/** Picks an item by number, so that the same company always gets the same data. */
const pick = <T>(list: readonly T[], number: number): T => list[Math.abs(number) % list.length] as T;
/** Converts a name to the letters of an address: "Müller & Söhne" to "mullersohne". */
const toAddress = (text: string) =>
  text
    .replaceAll('ł', 'l')
    .replaceAll('Ł', 'L')
    .replaceAll('ß', 'ss')
    .normalize('NFD')
    .replace(/[^\da-z]/gi, '')
    .toLowerCase();

/** The numbers of employees of most companies, as the client's forms name them. */
const COMMON_SIZES = ['11-50', '51-200', '201-500', '1-10'];
const TITLES = ['Purchasing Manager', 'Head of Sourcing', 'Category Buyer', 'Managing Director'];

export function inventName({ roots, trades, form }: Market, number: number): string {
  const trade = pick(trades, Math.floor(number / roots.length) + (number % roots.length));
  return `${pick(roots, number)} ${trade} ${form}`;
}

/** A company name with a city, unique for each number within the market. */
export function distinctName({ roots, trades, cities, form }: Market, number: number): string {
  let rest = number;
  const next = (words: readonly string[]) => {
    const word = words[rest % words.length];
    rest = Math.floor(rest / words.length);
    return word;
  };
  const name = [next(roots), next(trades), next(cities)];
  return [...name, ...(rest ? [rest + 1] : []), form].join(' ');
}

/** The same names in another order, so that consecutive numbers share neither a word nor the city. */
export function variedName(market: Market, number: number): string {
  const namesInCity = market.roots.length * market.trades.length;
  const allNames = namesInCity * market.cities.length;
  // Each step leads to the next name in the next city.
  const position = (number * (namesInCity + 1)) % allNames;
  return distinctName(market, position + Math.floor(number / allNames) * allNames);
}

/** First and last names in new pairs: 144 people in most markets. */
function inventPerson({ people }: Market, number: number): string {
  const round = Math.floor(number / people.length);
  const [first = ''] = pick(people, number + 5 * round).split(' ');
  const [, ...last] = pick(people, number + 6 * round).split(' ');
  return [first, ...last].join(' ');
}

/** One company in four has no known contacts. */
const contactCount = (number: number) => (number * 7) % 4;

function inventContacts(market: Market, domain: string, number: number, company: number): KeyContact[] {
  return Array.from({ length: contactCount(number) }, (_, index) => {
    // Ids are consecutive, so that nobody works at two of the companies found together.
    const name = inventPerson(market, company * 3 + index);
    const [first = '', last = ''] = name.split(' ');
    const uid = `c${number}-${index}`;
    return {
      contact_uid: uid,
      person_id: `p-${uid}`,
      name,
      title: pick(TITLES, number + index),
      email: `${toAddress(first)}.${toAddress(last)}@${domain}`,
      email_status: index ? 'unknown' : 'valid',
      email_locked: false,
      has_email: true,
      linkedin: `https://people.example/in/${toAddress(name)}`,
      phone: index ? null : `${market.dial} ${400 + (number % 500)} 555 ${1000 + (number % 9000)}`.trim(),
      whatsapp: null,
    };
  });
}

/** The contacts that a search finds at a company without known ones; none at one company in four. */
export const searchContacts = (
  market: Market,
  { id, domain }: Pick<ProspectCompany, 'id' | 'domain'>,
): KeyContact[] => (id % 4 ? inventContacts(market, domain, id * 4 + 1 + (id % 3), id) : []);

/** Summary of the imports in the year before `time`. */
export const summaryOfYear = (total: number, time: string) => ({
  data_source: '中国',
  total,
  start_date: new Date(Date.parse(time) - 365 * DAY).toISOString().slice(0, 10),
  end_date: time.slice(0, 10),
  updated_at: time,
});

interface Invention {
  id: number;
  user_id: string;
  market: Market;
  goods: Goods;
  /** Index of the company within its market; consecutive numbers get different data. */
  number: number;
  /** ISO time at which it was found. */
  time: string;
  chat_card_ids?: number[];
  /** Set when the company's name is given. */
  name?: string;
  /** What a search calls the company: "批发商". */
  kind?: string;
  /** The requested numbers of employees; any when empty. */
  sizes?: readonly string[];
}

export function inventCompany(invention: Invention): ProspectCompany {
  const { id, user_id, chat_card_ids = [], market, goods, number, time, name, sizes } = invention;
  const display_name = name ?? inventName(market, number);
  const domain = `${toAddress(display_name.replace(market.form, ''))}.example`;
  const shipments = 6 + ((number * 7) % 41);
  return {
    id,
    user_id,
    chat_card_ids,
    display_name,
    domain,
    website_url: `https://www.${domain}`,
    description: `${countryName(market.code)}${invention.kind ?? '进口商'}，从中国采购${goods.name}。`,
    prospect_type: 'importer',
    country_code: market.code,
    employees: pick(sizes?.length ? sizes : COMMON_SIZES, number),
    industry: industryOf(goods),
    location: `${market.cities.find((city) => display_name.includes(` ${city} `)) ?? pick(market.cities, number)}, ${market.name}`,
    phone: `${market.dial} ${200 + (number % 700)} 555 0${100 + (number % 899)}`.trim(),
    email_addresses: [`info@${domain}`],
    key_words: [goods.english, 'wholesale', 'private label'],
    linkedin: `https://people.example/company/${toAddress(display_name)}`,
    key_contact: inventContacts(market, domain, number, id),
    // Half of the companies without contacts have already been searched.
    company_empty: contactCount(number) === 0 && number % 8 === 0,
    // Offset so that no company without contacts gets the highest priority.
    priority: pick(['p3', 'p1', 'p2', 'p2'] as const, number),
    trade_presence: [summaryOfYear(shipments, time)],
    // Last, because V8 takes about a microsecond for each property after a spread.
    ...newCompanyDefaults(time),
  };
}

const SUPPLIERS = [
  'Ningbo Haiyue Manufacturing Co., Ltd',
  'Shenzhen Mingche Industrial Co., Ltd',
  'Xiamen Lanyu Trading Co., Ltd',
  'Foshan Jinghe Products Co., Ltd',
];
const PORTS = ['Ningbo', 'Yantian', 'Shanghai', 'Xiamen'];

/** Import records of a company, newest first. */
export function inventCustoms(options: {
  company: Pick<ProspectCompany, 'id' | 'display_name'>;
  market: Market;
  goods: Goods;
  count: number;
  time: string;
  /** Number of the first record, for later rounds. */
  from?: number;
  /** Days between two records. */
  every?: number;
}) {
  const { company, market, goods, count, time, from = 0, every = 11 } = options;
  return Array.from({ length: count }, (_, index) => {
    const number = from + index;
    const quantity = 400 + ((company.id * 37 + number * 613) % 5200);
    const date = new Date(Date.parse(time) - number * every * DAY - ((company.id * 7) % 19) * DAY - HOUR);
    return {
      id: `${company.id}-${number + 1}`,
      role: 'importer',
      database: `${market.name}进口`,
      billNo: `LCSU${String(70_000_000 + company.id * 997 + number * 131)}`,
      date: date.toISOString().slice(0, 10),
      hsCode: goods.hsCode ? [goods.hsCode] : [],
      goodsDesc: [`${goods.english}, ${quantity} pcs`],
      productTag: [goods.name],
      weight: Math.round(quantity * 0.62),
      quantity,
      quantityUnit: 'PCS',
      portOfDeparture: pick(PORTS, number + company.id),
      portOfArrival: market.port,
      transportType: number % 7 === 5 ? '空运' : '海运',
      countryOfOrigin: '中国',
      countryOfDestination: market.name,
      sumOfUsd: Math.round(quantity * goods.price),
      importer: company.display_name,
      exporter: pick(SUPPLIERS, company.id + Math.floor(number / 3)),
    };
  });
}
