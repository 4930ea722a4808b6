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
import { areAmong, goodsOf, type Product } from '../../trade/goods';
import { isCategory } from '../../trade/offer';
import kindLines from './kinds-of-buyers.txt?raw';
import type { ScriptInput } from './script';
import { requestIn, understand } from './understand';

export interface Search {
  /** Empty if nobody knows the country. */
  markets: Market[];
  product: Product;
  /** The kind of buyers: "批发商". */
  kind: string;
  /** What the list of these buyers is called after the country: "灯具批发商", "宠物店（11-50 人）". */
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
/** Words that a request excludes: "除了美国以外的", "不要超市", "把德国" in "把德国换成法国", "这些都是零售店吧" before "我要批发商". */
const EXCEPTION =
  /除了?[^，。；,;]+?(?:以外|之外|外(?![国贸]))的?|^(?:这|怎么|前面|刚才|找)[^，。；,;我]*是[^，。；,;]+[店商家厂市][吧啊呀]?(?=[，。；,;])|(?:除了?|(?<!是)不是|不要|不想[要找做]|不含|不包括|排除|剔除|去掉|别[找给要]|不[找做]|不看|不考虑)[^，。；,;换改]+|把[^，。；,;]+(?=[换改]成)|[^，。；,;\s]+(?:除外|就算了|[就都]?不要了?(?=[，。；,;\s]|$))/g;
/** Kinds of buyers, and the words that ask for them if it is not their name. Long ones come first. */
const KINDS = kindLines
  .trim()
  .split('\n')
  .map((line) => line.split(' = ') as [kind: string, words?: string]);

/** Buyers that do not trade: "宠物店", "连锁宠物医院", "橱柜厂", but not the hotels of "酒店用品". */
const PLACE =
  /[^\s，。、；,;的找有要发下做卖开搞是给供]*(?:(?<=[^\s，的找给是])(?:(?<!门|实体|网|大|小|卖)店(?:连锁)?|(?<![工们我俺本小大些老]|整机)厂)|医院|诊所|学校|中心|矿山|工地|度假村|温室|合作社|博物馆|幼儿园|酒店|餐厅|餐馆|农场|牧场|健身房|俱乐部|工作室|美容院|超市|养老院|药房|(?:工程|设计|装修|物业|租赁)公司)(?=[\s，。,、!！?？有吗和或跟那里要会买老]|用(?!品)|的(?:客户|买家|名单|老板|采购|设备|技术|联系)|$)/u;
/** Words before the name of a kind: "3 家", "那种", and the user's own factory. */
const NO_PLACE =
  /(?:[\d一二两三四五六七八九十百几多来]+|[哪找给这那买每些])[家个些]|[那哪这]种|附近|那边|(?:我们?|俺)[^，。,\s]*(?:厂|公司)/g;
const placeIn = (text: string): string | undefined =>
  PLACE.exec(text.replaceAll(NO_PLACE, ' '))
    ?.slice(0, 1)
    .find((place) => !KINDS.some(([kind]) => kind === place));

const withoutExceptions = (text: string): string => requestIn(text).replaceAll(EXCEPTION, '');

const marketsExcludedBy = (text: string): Market[] =>
  (text.match(EXCEPTION) ?? []).flatMap((words) =>
    citiesIn(words).length ? [] : findMarkets(words, [], Infinity),
  );
const SEEKS = /先|想|找|要|开[发拓]|试|换|来[几点些]|给我|有没有/;
const ANYWHERE =
  /全球|全世界|世界各地|(?:不限|随便(?:哪个)?)(?:国家|地区|市场)|(?:国家|地区|市场|哪里|哪国)(?:不限|随便|都[可行])|哪些国家|^(?:随便|都[可行]|不限)/;
const ELSEWHERE = /(?:别|其他|其它|另外|换一?|新)的?[几两]?个?(?:国家|市场|地区|地方)/;
/** The countries that a text asks for: only 墨西哥 in "美国关税太高，想找墨西哥的". */
export function marketsIn(text: string): Market[] {
  const clauses = withoutExceptions(text).split(/[，。；！？,;!?]/);
  const first = clauses.findIndex((clause) => SEEKS.test(clause) && findMarkets(clause).length);
  const excluded = marketsExcludedBy(text);
  // "印度客户太能砍价，有别的国家吗"
  if (first < 0 && ELSEWHERE.test(text)) return [];
  const wanted = findMarkets(clauses.slice(Math.max(first, 0)).join('，'), excluded);
  return wanted.length || !ANYWHERE.test(text) ? wanted : findMarkets('欧美', excluded);
}
/** The markets of the latest text that names some. "别的国家" is the next market that no earlier text names. */
function marketsWanted([text, ...earlier]: readonly string[], usual: Market[]): Market[] {
  if (text === undefined) return usual;
  const named = marketsIn(text);
  const last = marketsWanted(earlier, usual);
  if (named.length) return /算上|加上|也[要找做来加]/.test(text) ? [...new Set([...last, ...named])] : named;
  const excluded = marketsExcludedBy(text);
  const kept = last.filter((market) => !excluded.includes(market));
  if (!ELSEWHERE.test(text) && (kept.length || !last.length)) return kept;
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
    .replaceAll(/是[^，。,找]*一家|一个|[一二两三四五六七八](?=[二两三四五六七八九][家个])/g, '')
    .replace(/(?:数量\D*| )\d{1,3}$/, '$&家');
  // "起订量 500 个" is no number of companies.
  const units = understand(typed).introduces ? '家' : '家(?!以上)|大$|个(?!月|国家|市场|问题|人)';
  const markets = marketsIn(text).length || 1;
  const parts = markets > 1 ? words.split(/(?<=[家个])/) : [words];
  const count = parts.reduce((sum, part) => sum + (countOf(part, `[来多几]?(?:${units})`) ?? 0), 0);
  return Math.min(count * (/各|每个?国/.test(text) ? markets : 1), MAX_COUNT) || undefined;
}

/** The goods that buyers should buy. "我们做猫砂，有没有智利的宠物用品进口商" looks for those of "宠物用品". */
function goodsWanted(text: string): Product | undefined {
  const request = requestIn(text);
  const isKind = request !== text && !/买家|客户|采购/.test(request);
  const find = understand(text).introduces ? findStatedGoods : findGoodsIn;
  return (isKind && findGoodsIn(withoutExceptions(text))) || find(text.replaceAll(EXCEPTION, ''));
}
/** The kind of buyers that a text names first. "可以贴牌，安装不行" names no "安装商". */
function kindWanted(text: string): string | undefined {
  const wanted = understand(text).introduces && requestIn(text) === text ? '' : withoutExceptions(text);
  const kinds = KINDS.map(([kind, words = kind]) => ({ kind, at: wanted.search(new RegExp(words, 'i')) }));
  const [first] = kinds.filter(({ at }) => at >= 0).toSorted((one, other) => one.at - other.at);
  return placeIn(withoutPlaces(wanted)) ?? first?.kind;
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
  const kind = agentSearch?.kind ?? sinceNamed.map(kindWanted).find(Boolean) ?? '进口商';
  // Flour mills buy no flour.
  if (!product ? trade.isExample : !trade.isStated && kind === `${product.name}厂`) return undefined;
  // "我们卖铰链，找橱柜厂": they buy its hinges, not cabinets.
  const isKindOfBuyer =
    product &&
    !agentSearch &&
    !trade.goods.some((one) => areAmong(product, one)) &&
    (kind.includes(product.name) ||
      (trade.isStated &&
        (isCategory(product.name) ||
          requestIn(latest) !== latest ||
          latest.includes(`做${product.name}的`))));
  const ending = /的公司/.test(latest) ? '公司' : kind;
  const buyers = placeIn(kind) ? kind : isKindOfBuyer && `${product.name}${ending}`;
  const offered = isKindOfBuyer || !product ? trade.goods[0] : product;
  const count = texts.map(countIn).find(Boolean) ?? agentSearch?.count ?? DEFAULT_COUNT;
  const affordable = Math.floor((input.points ?? Infinity) / POINTS_PER_COMPANY.withoutContacts);
  const sizes =
    agentSearch?.sizes ?? texts.map((text) => sizesIn(requestIn(text))).find(({ length }) => length) ?? [];
  const place = withoutExceptions(texts.find((text) => marketsIn(text).length) ?? '');
  const excluded = latest.match(EXCEPTION)?.join() ?? '';
  const markets = marketsWanted(texts, usual).slice(0, Math.min(count, affordable) || 1);
  return {
    markets: agentSearch?.markets ?? markets.map((market) => partOf(market, place, excluded)),
    isReachable: /邮箱|联系[人方]|电话|whatsapp|负责人|采购经理/i.test(sinceNamed.join()),
    product: offered,
    kind: buyers || kind,
    buyers: `${buyers || `${offered.name}${kind}`}${sizes.length ? `（${sizes.join('、')} 人）` : ''}`,
    sizes,
    count,
  };
}
