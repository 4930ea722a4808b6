import { withoutMarkets } from '../prospects/markets';
import { findInCatalogue, goodsByName, isKnownGoods, type Product } from './goods';

/** Finds the goods that a user names in a sentence. */

const BUYER = /进口商|批发商|经销商|分销商|代理商|采购商|零售商|渠道商|贸易商|承包商|买手店|买家|客户/;
/** Words that may follow the name of goods, but less reliably than a word for buyers. */
const CONTEXT = /采购|电商|连锁|渠道|商超|超市|公司|企业|市场|行业|报告|开发信|邮件/;
/** Separators that split a request into pieces, one of which names the goods. */
const SEPARATORS =
  /[，。；：！？,;:!?\n「」“”]|帮我|请|麻烦|寻找|找|挖掘|搜索|推荐|筛选|开发|获取|联系|想要|需要|看看|有没有|哪些|正在|近.{1,3}年|从中国|进过?货|进口过?|更换过?|供应商|购买|经营|销售|主营|生产|潜在|优质|大型|中型|小型|海外|国外|当地|更多|一批|一份|一封|一下|一些|几家|\d+\s*[家个]|的|出口到?|卖到|发往|针对|推广|关于|开拓|进入|新市场/;
const LEADING = /^(?:想|是|做|买|卖|写|给|把|有(?!机)|要|在|我们?|你们?|对|用|来|和|与|专业|主要|一直)+/;
const NO_GOODS =
  /^(?:这|那|以上|以下|上面|他|她|它|类似|相同|目标|行业|地区|信息|如下|全部|所有|名单|列表|结果|产品|货|东西|工厂|同行|当前|今天|每天|按|把|只|新|老|最|不|英文|中文|专业|哪|什么|怎么|市场|客群|画像|员工|其他|海关|背景|全面|演示|外贸|出口|贸易|进出口|生意|了|过|个|得|好|完|出|遇)/;

const canBeGoods = (piece: string) =>
  piece.length >= 2 &&
  piece.length <= 30 &&
  !NO_GOODS.test(piece) &&
  !BUYER.test(piece) &&
  !CONTEXT.test(piece) &&
  /\p{L}{2}/u.test(piece);
const candidatesIn = (text: string): string[] =>
  withoutMarkets(text)
    .split(SEPARATORS)
    .map((piece) => piece.trim().replace(LEADING, '').trim())
    .filter(canBeGoods);

const IN_ENGLISH = [
  /\b(?:importers?|buyers?|distributors?|wholesalers?|customers?|retailers?) (?:of|for) ([a-z\d][\w' -]+?)(?= in\b| from\b|[,.;?!]|$)/i,
  /\b(?:find|looking for|search for|get)(?: me)?(?: \d+| some| a few)? ([a-z\d][\w' -]+?) (?:importers?|buyers?|distributors?|wholesalers?|customers?|retailers?)\b/i,
  /\b(?:we (?:sell|make|produce|export)|search for) ([a-z\d][\w' -]+?)(?= in\b| to\b| from\b|[,.;?!]|$)/i,
];
const STATED =
  /(?:产品|品类|主营|行业)(?:是|为|[:：])\s*([^，。；;\n]+)|(?:我们|我|公司|工厂|我司)(?:是|主要|专业|专门|一直)*(?:做|生产|制造|卖|主营|出口)(?:的是)?([^，。；！？\n的]+)(的(?=$|[，。！\s]|工厂|厂家|公司|外贸))?/;

/** The goods that a user says he makes or sells: "我们做竹制餐具的". */
export function findStatedGoods(text: string): Product | undefined {
  const [, named, made = '', ending] = STATED.exec(text) ?? [];
  const [piece = ''] = candidatesIn(named ?? made);
  // Unknown goods are accepted only in an unambiguous sentence: "我们做鲜花饼的", not "我们做到了".
  return piece && (isKnownGoods(piece) || named || ending) ? goodsByName(piece) : undefined;
}

/** The goods named in a request; unknown goods keep the user's words. */
export function findGoodsIn(text: string): Product | undefined {
  const request = withoutMarkets(text);
  const englishGoods = IN_ENGLISH.map((words) => words.exec(request)?.[1]?.trim()).find(Boolean);
  if (englishGoods)
    return {
      ...goodsByName(englishGoods),
      english: englishGoods.charAt(0).toUpperCase() + englishGoods.slice(1),
    };
  const stated = findStatedGoods(text);
  if (stated) return stated;
  // The words right before a word for buyers are the best candidate: "德国的竹制餐具进口商".
  const before = (words: RegExp) =>
    text
      .split(words)
      .slice(0, -1)
      .flatMap((part) => candidatesIn(part).toReversed());
  const listed = candidatesIn(/[：:]([\s\S]+)/.exec(text)?.[1] ?? '');
  const likely = [...before(BUYER), ...listed].filter((piece) => /\p{sc=Han}/u.test(piece));
  const certain = [...likely, ...before(CONTEXT), ...candidatesIn(text)].find(isKnownGoods);
  return certain
    ? goodsByName(certain)
    : (findInCatalogue(text) ?? (likely[0] ? goodsByName(likely[0]) : undefined));
}
