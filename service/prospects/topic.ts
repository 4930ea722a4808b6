import { letterSum } from '../core/letter-sum';
import { findGoodsIn } from '../trade/find-goods';
import { goodsOf, isKnownGoods, isLatin, type Product } from '../trade/goods';
import { inventCompany, inventName } from './invent';
import { findMarkets, MARKETS, marketOfCountry, type Market } from './markets';
import type { ProspectCompany } from './records';
import type { Trade } from '../trade/example';

/** The company that a conversation is about, with its market and goods. */
export interface Topic {
  company: ProspectCompany;
  market: Market;
  product: Product;
}

const NAMED = /[A-ZÀ-Ý][\p{Script=Latin}.'-]+(?:\s+(?:&\s+)?\(?\p{Script=Latin}[\p{Script=Latin}./()'-]*)+/u;

/** Texts that say what the user offers. */
const OFFERED = /我们|产品|推荐|[卖做]/;

/** Determines the company in question: quoted, named in the text, or invented for the named market. */
export function resolveTopic(options: {
  text: string;
  user_id: string;
  time: string;
  /** What the user sells. */
  trade: Trade;
  quoted?: { id: number; display_name: string } | undefined;
  /** The company to use when the text names none. */
  fallbackName?: string | undefined;
  /** Looks up a company that the user already has. */
  findCompany?: ((name: string) => ProspectCompany | undefined) | undefined;
  newId(): number;
}): Topic {
  const { text, user_id, time, quoted, fallbackName, trade } = options;
  const [namedMarket] = findMarkets(text);
  const fallback = fallbackName ? options.findCompany?.(fallbackName) : undefined;
  // "给法国的批发商写一封" is not about the German company before it.
  const isElsewhere = namedMarket && fallback && fallback.country_code !== namedMarket.code;
  const companyName =
    quoted?.display_name ?? NAMED.exec(text)?.[0].trim() ?? (isElsewhere ? undefined : fallbackName);
  const market =
    MARKETS.find(({ roots }) => roots.some((root) => companyName?.startsWith(root))) ??
    MARKETS.find(({ form }) => companyName?.endsWith(form)) ??
    namedMarket ??
    trade.markets[0] ??
    MARKETS[0]!;
  const found = findGoodsIn(companyName ? text.replace(companyName, '') : text);
  // Mails name these goods, so a word that is merely unusual ("介绍信") does not count.
  const isMeant = found && (isKnownGoods(found.name) || isLatin(found.name) || OFFERED.test(text));
  const namedGoods = isMeant ? found : undefined;
  const product = namedGoods ?? trade.goods[0];
  const existing = companyName ? options.findCompany?.(companyName) : undefined;
  if (existing)
    return {
      company: existing,
      market: existing.country_code ? marketOfCountry(existing.country_code) : market,
      product: namedGoods ?? goodsOf(existing) ?? product,
    };
  const name = companyName ?? inventName(market, letterSum(text));
  const id = quoted?.id ?? options.newId();
  const company = inventCompany({ id, user_id, market, product, number: letterSum(name), time, name });
  return { company, market, product };
}
