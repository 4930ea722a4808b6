import { marketsIn } from '../prospects/markets';
import { companyIn, offeredIn, smallestOrder } from './company';
import type { Trade } from './example';
import { placeIn } from './places';
import { certificatesIn, readFigures, type Page } from './figures';

/** What a company's papers tell; nothing when they name no goods. */
export function readTrade(pages: readonly Page[]): Omit<Trade, 'sender'> | undefined {
  const [main, ...more] = offeredIn(pages);
  if (!main) return undefined;
  const text = pages.map((page) => page.text).join('\n');
  const sold = text.match(
    /(?:出口|销往|远销|主要市场|目标市场|客户(?:主要)?(?:在|来自|分布)|export)[^。；\n]*/gi,
  );
  const markets = marketsIn(sold?.join('\n') ?? '');
  const { figures, sources } = readFigures(pages);
  const company = companyIn(pages);
  const { city = '' } = figures;
  return {
    company: company || (figures.english ?? ''),
    goods: [main, ...more],
    markets: markets.length ? markets : marketsIn(text),
    figures: { moq: smallestOrder(pages), ...figures, city: placeIn(city) || city || placeIn(company) },
    certificates: certificatesIn(text),
    sources,
  };
}
