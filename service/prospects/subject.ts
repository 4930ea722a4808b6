import { goodsIn, goodsOf, type Product } from '../trade/goods';
import { inventCompany, inventName } from './invent';
import { marketsIn, MARKETS, marketOfCountry, type Market } from './markets';
import type { ProspectCompany } from './records';
import type { Trade } from '../trade/example';

/** The company that a conversation is about, with what is known of its trade. */
export interface Subject {
  company: ProspectCompany;
  market: Market;
  product: Product;
}

const NAMED = /[A-ZÀ-Ý][\p{Script=Latin}.'-]+(?:\s+(?:&\s+)?\(?\p{Script=Latin}[\p{Script=Latin}./()'-]*)+/u;
const sum = (text: string) => Array.from(text).reduce((total, sign) => total + (sign.codePointAt(0) ?? 0), 0);

/** Takes the company that is quoted or named, or thinks of one in the market that the text names. */
export function subjectOf(options: {
  text: string;
  user_id: string;
  time: string;
  /** What the user sells. */
  trade: Trade;
  quoted?: { id: number; display_name: string } | undefined;
  /** Who is meant when the text names nobody. */
  about?: string | undefined;
  /** Looks a company up that the user has already. */
  find?: ((name: string) => ProspectCompany | undefined) | undefined;
  newId(): number;
}): Subject {
  const { text, user_id, time, quoted, about, trade } = options;
  const said = quoted?.display_name ?? NAMED.exec(text)?.[0].trim() ?? about;
  const market =
    MARKETS.find(({ roots }) => roots.some((root) => said?.startsWith(root))) ??
    MARKETS.find(({ form }) => said?.endsWith(form)) ??
    marketsIn(text)[0] ??
    trade.markets[0] ??
    MARKETS[0]!;
  const named = goodsIn(said ? text.replace(said, '') : text);
  const product = named ?? trade.goods[0];
  const known = said ? options.find?.(said) : undefined;
  if (known)
    return {
      company: known,
      market: known.country_code ? marketOfCountry(known.country_code) : market,
      product: named ?? goodsOf(known) ?? product,
    };
  const name = said ?? inventName(market, sum(text));
  const id = quoted?.id ?? options.newId();
  const company = inventCompany({ id, user_id, market, product, number: sum(name), time, name });
  return { company, market, product };
}
