import { findMarkets } from '../prospects/markets';
import { findCompanyName, findGoods } from './company';
import { smallestOrder } from './price-lists';
import type { Trade } from './example';
import { cityIn } from './places';
import { findCertificates, readCompanyFacts, type Page } from './company-facts';

/** Reads a trade from a company's documents; undefined when they name no goods. */
export function readTrade(pages: readonly Page[]): Omit<Trade, 'sender'> | undefined {
  const [main, ...more] = findGoods(pages);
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
    sources,
  };
}
