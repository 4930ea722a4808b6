import { letterSum } from '../core';
import { findGoodsIn } from '../trade/find-goods';
import { goodsOf, type Product } from '../trade/goods';
import { withoutOwnNames } from '../trade/names-in-english';
import { DELIVERY_TERM } from '../trade/places';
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

/** Capitalised words that name no company. */
const OTHER_NAMES =
  'LinkedIn|WhatsApp|Facebook|Instagram|YouTube|TikTok|Google|PayPal|Alibaba|Excel|Email|Logo|Form|Bluetooth|Pantone|Incoterms';
const SINGLE_NAME = new RegExp(
  `(?<![\\w'-])(?!(?:${OTHER_NAMES})\\b)[A-Z](?:[A-Za-z]{3,}(?![\\w'-])|[A-Z]+(?= ?这[家个]))`,
);
const ABOUT_COMPANY = /公司|集团|这家|背景|背调|海关|供应商|进货|官网|超市|连锁|品牌/;
const DOMAIN =
  /(?:https?:\/\/)?(?:www\.)?((?:[a-z\d-]+\.)+(?:com|net|org|info|biz|shop|store|[a-z]{2}))(?![\w@.])/i;
/** Words of a buyer's that the user quotes. */
const ENGLISH_QUESTION = /[A-Z]\P{sc=Han}*(?: [a-z]+){3}\P{sc=Han}*\?/u;
/** The company that a text names. A single word counts only where the text speaks of a company: "查一下 Bauhaus 的背景". */
export const companyNamedIn = (request: string, text = withoutOwnNames(request)): string | undefined =>
  DOMAIN.exec(text)?.[1] ??
  NAMED.exec(text.replace(DELIVERY_TERM, '').replace(ENGLISH_QUESTION, ''))?.[0].trim() ??
  (ABOUT_COMPANY.test(text) ? SINGLE_NAME.exec(text)?.[0] : undefined);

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
  /** The id for a company that the user does not have, the same whenever he asks about it. */
  newId(name: string): number;
}): Topic {
  const { text, user_id, time, quoted, fallbackName, trade } = options;
  const [namedMarket] = findMarkets(text);
  const fallback = fallbackName ? options.findCompany?.(fallbackName) : undefined;
  // "给法国的批发商写一封" is not about the German company before it.
  const isElsewhere =
    namedMarket &&
    fallback &&
    fallback.country_code !== namedMarket.code &&
    !/第.{1,2}[家个]|[这那][家个]|它/.test(text);
  const companyName =
    quoted?.display_name ?? companyNamedIn(text) ?? (isElsewhere ? undefined : fallbackName);
  const market =
    MARKETS.find(({ roots }) => roots.some((root) => companyName?.startsWith(root))) ??
    MARKETS.find(({ form }) => companyName?.endsWith(form)) ??
    namedMarket ??
    trade.markets[0] ??
    MARKETS[0]!;
  const namedGoods =
    // A buyer's mail names them as the user's own did.
    trade.goods.find(({ english }) => text.toLowerCase().includes(english.toLowerCase())) ??
    findGoodsIn(companyName ? text.replace(companyName, '') : text);
  const product = namedGoods ?? trade.goods[0];
  const existing = companyName ? options.findCompany?.(companyName) : undefined;
  if (existing)
    return {
      company: existing,
      market: existing.country_code ? marketOfCountry(existing.country_code) : market,
      product: namedGoods ?? goodsOf(existing) ?? product,
    };
  const name = companyName ?? inventName(market, letterSum(text));
  const id = quoted?.id ?? options.newId(name);
  const company = inventCompany({ id, user_id, market, product, number: letterSum(name), time, name });
  return { company, market, product };
}
