import { POINTS_PER_COMPANY } from '../../agents/prices';
import { countOf } from '../../edit-requests/read-request';
import { sizesIn } from '../../prospects/company-sizes';
import {
  citiesIn,
  findMarkets,
  marketOfCountry,
  MARKETS,
  partOf,
  withoutPlaces,
  type Market,
} from '../../prospects/markets';
import { withEnglishName } from '../../trade/english-names';
import { findGoodsIn, findStatedGoods } from '../../trade/find-goods';
import { areAmong, goodsByName, goodsOf, type Product } from '../../trade/goods';
import { goodsAtEnd } from '../../trade/words';
import { isCategory } from '../../trade/offer';
import { customersIn, KINDS } from './customers';
import type { ScriptInput } from './script';
import { requestIn, understand } from './understand';
import { says, wordingOf } from './wordings';

export interface Search {
  /** Empty if nobody knows the country. */
  markets: Market[];
  product: Product;
  /** What the buyers are called: "灯具批发商", "做包装机械的公司". */
  kind: string;
  /** Their name does not tell that they buy the goods. */
  hasOwnTrade: boolean;
  /** The name of their list after the country: "宠物店（11-50 人）". */
  buyers: string;
  /** Only companies with a known contact. */
  isReachable: boolean;
  /** Numbers of employees; any when empty. */
  sizes: readonly string[];
  count: number;
}

export const ASK_FOR_GOODS =
  '先告诉我你卖什么，再说想做什么，例如“我们做不锈钢厨具，帮我找 5 家德国的进口商”。上传一份产品资料到企业档案后，就不用每次都说了。';
const MAX_COUNT = 100;
const DEFAULT_COUNT = 5;
const EXCEPTION = wordingOf('exception');
const withoutExceptions = (text: string): string => requestIn(text).replaceAll(EXCEPTION, '');

const marketsExcludedBy = (text: string): Market[] =>
  (text.match(EXCEPTION) ?? []).flatMap((words) =>
    citiesIn(words).length ? [] : findMarkets(words, [], Infinity),
  );
/** The countries that a text asks for: only 墨西哥 in "美国关税太高，想找墨西哥的". */
export function marketsIn(text: string): Market[] {
  const clauses = withoutExceptions(text).split(/[，。；！？,;!?]/);
  const first = clauses.findIndex((clause) => says('seeks', clause) && findMarkets(clause).length);
  const excluded = marketsExcludedBy(text);
  // "印度客户太能砍价，有别的国家吗"
  if (first < 0 && says('elsewhere', text)) return [];
  const wanted = findMarkets(clauses.slice(Math.max(first, 0)).join('，'), excluded);
  return wanted.length || !says('anywhere', text) ? wanted : findMarkets('欧美', excluded);
}
/** The markets of the latest text that names some. "别的国家" is the next market that no earlier text names. */
function marketsWanted([text, ...earlier]: readonly string[], usual: Market[]): Market[] {
  if (text === undefined) return usual;
  const named = marketsIn(text);
  const last = marketsWanted(earlier, usual);
  if (named.length) return /算上|加上|也[要找做来加]/.test(text) ? [...new Set([...last, ...named])] : named;
  const excluded = marketsExcludedBy(text);
  const kept = last.filter((market) => !excluded.includes(market));
  if (!says('elsewhere', text) && (kept.length || !last.length)) return kept;
  const known = [...last, ...excluded, ...[text, ...earlier].flatMap((one) => findMarkets(one))];
  const next = [...MARKETS.slice(MARKETS.indexOf(last.at(-1)!) + 1), ...MARKETS];
  return next.filter((market) => !known.includes(market)).slice(0, 1);
}
/** The number of companies that a text asks for: "5 家", "十来家", "三四家", "各 3 家", "越南 5 个，泰国 3 个". */
export function countIn(typed: string): number | undefined {
  const text = requestIn(typed);
  if (/(?<!十)几[家个]/.test(text)) return DEFAULT_COUNT;
  if (/多少找多少|越多越好|数量不限/.test(text)) return 4 * DEFAULT_COUNT;
  const words = text
    .replaceAll(/前([\d一二三五十]+)[大名家]?/g, '$1家')
    .replaceAll(/是[^，。,找]*一家|一个|[一二两三四五六七八](?=[二两三四五六七八九][家个])/g, '')
    .replace(/(?:数量\D*|[ ，])\d{1,3}$/, '$&家');
  const units = '家(?!以上)|个(?!月|国家|市场|问题|人|员工|工人)';
  const markets = marketsIn(text).length || 1;
  const parts = markets > 1 ? words.split(/(?<=[家个])/) : [words];
  const count = parts.reduce((sum, part) => sum + (countOf(part, `[来多几]?(?:${units})`) ?? 0), 0);
  return Math.min(count * (/各|每个?国/.test(text) ? markets : 1), MAX_COUNT) || undefined;
}

/** The number that the latest texts ask for: "再多点" doubles it, "少一点" halves it. */
function countWanted([text, ...earlier]: readonly string[], usual: number): number {
  if (text === undefined) return usual;
  const isMore = /太少|不够|(?<!差不)多(?:[找来给要]|一?[点些])/.test(text);
  const isLess = /太多|(?<!多)少(?:[找来给要]|一?[点些])/.test(text);
  const named = countIn(text);
  if (named || !(isMore || isLess)) return named ?? countWanted(earlier, usual);
  return Math.min(Math.ceil(countWanted(earlier, usual) * (isMore ? 2 : 0.5)), MAX_COUNT);
}

/** The goods that buyers should buy: the user's, those of "用吨袋的厂", or any that he names. */
function goodsWanted(text: string): Product | undefined {
  if (understand(text).introduces) return findStatedGoods(text);
  const wanted = text.replaceAll(EXCEPTION, '');
  const bought = goodsAtEnd(wordingOf('buys').exec(withoutPlaces(wanted))?.[1] ?? '');
  return bought ? goodsByName(bought) : findGoodsIn(wanted);
}

/** Buyers that trade are called after the goods: "轮胎批发商", but "酒店". */
const isTrader = (kind: string): boolean => /[商家店]$/.test(kind) && KINDS.some(([one]) => one === kind);
/** What a text calls the buyers: "水泥厂", "做包装机械的公司", "清洁用品分销商", or only "批发商". */
function kindWanted(text: string): string | undefined {
  const { introduces } = understand(text);
  const wanted = withoutExceptions(text).replace(/^我们?有[^，找]*，/, '');
  const customers = customersIn(wanted)
    .replace(/^做([^的]+(?:进口|批发|分销|经销|零售|贸易))(?:的.*)?$/, '$1商')
    .replace(/的$|(?<=^做[^的]+)$/, '的公司')
    .replace(/(?:采购商|买家)$/, '进口商')
    .replace(/的?客户$/, introduces ? '公司' : '进口商')
    // "卖轮胎的连锁店" buy tyres if the user sells nothing else.
    .replace(introduces ? '' : /^卖[^的]+的/, '');
  const kinds = KINDS.map(([kind, words = kind]) => ({ kind, at: wanted.search(new RegExp(words, 'i')) }));
  const [first] = kinds.filter(({ at }) => at >= 0).toSorted((one, other) => one.at - other.at);
  // "找做园林工具的买家，比如连锁店"
  const isVague = !introduces && /^做[^的]+的公司$/.test(customers);
  return (isVague && first?.kind) || customers || first?.kind;
}

/**
 * The search that the user wants. The settings of an agent come first; what the request omits is taken from the quoted company, or
 * from earlier requests and the companies found last, else from the user's trade. Undefined if nobody knows his goods.
 */
export function readSearch(input: ScriptInput): Search | undefined {
  const { requests, quotes, agentSearch, trade } = input;
  const [company] = input.companies;
  const texts = quotes.length ? requests.slice(0, 1) : requests;
  const named = texts.map(goodsWanted).find(Boolean);
  const product =
    agentSearch?.product ??
    (named && withEnglishName(named, trade.englishNames)) ??
    (company && goodsOf(company));
  const [latest = ''] = texts;
  const usual = company ? [marketOfCountry(company.country_code)] : agentSearch ? MARKETS.slice(0, 1) : [];
  // Other goods have other buyers.
  const latestSearch = texts.findIndex((text) => !understand(text).introduces && findGoodsIn(text));
  const sinceNamed = texts.slice(0, latestSearch + 1 || undefined);
  const wanted = agentSearch?.kind ?? sinceNamed.map(kindWanted).find(Boolean) ?? '进口商';
  // Flour mills buy no flour.
  if (!product ? trade.isExample : !trade.isStated && wanted === `${product.name}厂`) return undefined;
  // "找做酱料的食品厂" and "宠物用品进口商" name the trade of the buyers, "轮胎批发商" other goods.
  const isTheirTrade =
    product &&
    trade.isStated &&
    (wanted.endsWith('厂') || texts.some((text) => understand(text).introduces)) &&
    !agentSearch &&
    wanted.includes(product.name) &&
    !trade.goods.some((one) => areAmong(product, one)) &&
    (isCategory(product.name) ||
      !KINDS.some(([one]) => wanted.endsWith(one)) ||
      trade.goods.some(({ name }) => name.endsWith(product.name)));
  // "帮我找意大利的，做箱包五金的" may mean the user's goods.
  const kind = !isTheirTrade && wanted === `做${product?.name}的公司` ? '进口商' : wanted;
  const offered = isTheirTrade || !product ? trade.goods[0] : product;
  // The types of companies in an agent's settings may be several.
  const buyers = isTrader(kind.replace(/.*、/, '')) ? `${offered.name}${kind}` : kind;
  const count = countWanted(texts, agentSearch?.count ?? DEFAULT_COUNT);
  const affordable = Math.floor((input.points ?? Infinity) / POINTS_PER_COMPANY.withoutContacts);
  const anySize = texts.findIndex((text) => says('any size', text));
  const sizes =
    agentSearch?.sizes ??
    texts
      .slice(0, anySize + 1 || undefined)
      .map((text) => sizesIn(requestIn(text)))
      .find(({ length }) => length) ??
    [];
  const place = withoutExceptions(texts.find((text) => marketsIn(text).length) ?? '');
  const excluded = latest.match(EXCEPTION)?.join() ?? '';
  const markets = marketsWanted(texts, usual).slice(0, Math.min(count, affordable) || 1);
  return {
    markets: agentSearch?.markets ?? markets.map((market) => partOf(market, place, excluded)),
    isReachable: /邮箱|联系[人方]|电话|whatsapp|负责人|采购经理/i.test(sinceNamed.join()),
    product: offered,
    kind: buyers,
    hasOwnTrade: !isTrader(buyers.replace(offered.name, '').replace(/.*、/, '')),
    buyers: `${buyers}${sizes.length ? `（${sizes.join('、')} 人）` : ''}`,
    sizes,
    count,
  };
}
