import { findMarkets, type Market } from '../prospects/markets';
import type { CompanyFacts } from './company-facts';
import { goodsByName, type Product } from './goods';

/** What a user sells, and to whom, with the data of the user's company. */
export interface Trade {
  /** '' when unknown. */
  company: string;
  /** Main goods first. */
  goods: [Product, ...Product[]];
  /** Goods whose English names are known: those that the user has named, also for others' goods, then his own. */
  englishNames: readonly Product[];
  /** Sentences that the user has written in English, by his Chinese words. */
  translations: Readonly<Record<string, string>>;
  markets: Market[];
  facts: CompanyFacts;
  certificates: { held: string[]; pending: string[] };
  /** What the company's documents say, line by line, or what the user has said in chats. */
  statements: string[];
  /** What the user has said in chats that is none of these facts, in his own words. */
  notes?: string[];
  /** What he wants to be left out of all mails, in his own words. */
  unwanted?: string[];
  /** Paths of the pages from which these data were read. */
  sources: string[];
  /** Name under which mails are signed. */
  sender: string;
  /** The user has named these goods himself, in documents or chats. */
  isStated?: boolean;
  /** The user's goods are unknown; `goods` is a placeholder. */
  isExample?: boolean;
}

/** Signature when no name in Latin letters is known. */
export const SALES_TEAM = 'Sales Team';
/** Placeholder goods for users whose goods are unknown. */
export const EXAMPLE: Product = goodsByName('日用百货');

const lamps = ['灯具', '筒灯', '露营灯', '太阳能灯'].map(goodsByName) as Trade['goods'];
/** The trade of the seed accounts. */
export const LAMPS: Trade = {
  company: '',
  goods: lamps,
  englishNames: lamps,
  translations: {},
  markets: findMarkets('德国、波兰、意大利'),
  facts: {
    founded: '2009',
    employees: '140',
    capacity: '月产能 40,000 件',
    moq: '300 件',
    sampleDays: '7',
    leadDays: '30',
    city: '宁波',
  },
  certificates: { held: ['CE', 'RoHS'], pending: ['ENEC'] },
  statements: [],
  sources: [],
  sender: 'Lin Zhiyuan',
};

/** Whether a user sells what the seeded company does. */
export const isSeededTrade = ({ goods }: Trade): boolean =>
  goods.map(({ name }) => name).join() === lamps.map(({ name }) => name).join();
