import { findMarkets } from '../prospects/markets';
import { findCompanyName, findGoods } from './company';
import { smallestOrder } from './price-lists';
import type { Trade } from './example';
import type { Product } from './goods';
import { cityIn } from './places';
import { findCertificates, readCompanyFacts, type Page } from './company-facts';

const MAX_STATEMENTS = 60;
/** The lines of the documents as they are, without headings and tables. */
const statementsIn = (pages: readonly Page[]): string[] =>
  [
    ...new Set(
      pages
        .flatMap(({ text }) => text.split('\n'))
        .map((line) => line.replace(/^[-*\s]+/, '').trim())
        .filter((line) => line && !/^(?:#|\||整理自)/.test(line)),
    ),
  ].slice(0, MAX_STATEMENTS);

/** Reads a trade from a company's documents. Without `goods` it is undefined when they name none. */
export function readTrade(
  pages: readonly Page[],
  goods?: Product,
): Omit<Trade, 'sender' | 'englishNames' | 'translations'> | undefined {
  const [main = goods, ...more] = findGoods(pages);
  if (!main) return undefined;
  const text = pages.map((page) => page.text).join('\n');
  const marketPhrases = text.match(
    /(?:出口|销往|远销|主要市场|目标市场|客户(?:主要)?(?:在|来自|分布)|export)[^。；\n]*/gi,
  );
  const markets = findMarkets(marketPhrases?.join('\n') ?? '');
  const { facts, sources } = readCompanyFacts(pages);
  const company = findCompanyName(pages);
  const { city = '' } = facts;
  return {
    company: company || (facts.english ?? ''),
    goods: [main, ...more],
    markets: markets.length ? markets : findMarkets(text),
    facts: { moq: smallestOrder(pages), ...facts, city: cityIn(city) || city || cityIn(company) },
    certificates: findCertificates(text),
    statements: statementsIn(pages),
    sources,
  };
}
