import { withoutMarkets } from '../prospects/markets';
import { goodsByName, isKnownGoods, isLatin, type Product } from './goods';
import type { Page } from './company-facts';
import { goodsInPriceLists } from './price-lists';

const NAMED = [
  /(?:公司名称|企业名称|公司全称|供应商)\s*[:：|]\s*(\p{sc=Han}[\p{sc=Han}（）()]{2,24})/u,
  /(\p{sc=Han}[\p{sc=Han}（）()]{2,20}?(?:有限公司|股份公司|集团))/u,
  /(?:^|[\n。，#\s])(?:我们是|我司)?(\p{sc=Han}{2,12}(?:制品厂|五金厂|机械厂|工厂|厂))(?=成立|位于|是|，|,|\s|$)/mu,
  /^(\p{sc=Han}{3,12}?)(?:，|,)?(?:成立于|创立于|创办于|始建于)/mu,
];
/** The company name in the documents. */
export const findCompanyName = (pages: readonly Page[]): string =>
  NAMED.flatMap((words) => pages.map(({ text }) => words.exec(text)?.[1] ?? '')).find(Boolean) ?? '';

const MADE =
  /(?:主营业务|主营产品|主营|主要产品|产品(?:包括|范围|涵盖|主要有|有)|主要生产|专业生产|专业制造|(?:我们|本厂|一直|专门)生产|专注于?|生产和销售|从事|主打)(?:是|为|有|包括|[:：|])*\s*([^。；;\n|]+)/;
/** The category after a list of examples: "养蜂器具" in "摇蜜机、巢础等养蜂器具". */
const categoryIn = (text: string): string[] =>
  (
    /[、和与及][^，,]*?等(?!产品|系列|各类|多种|出口)(\p{sc=Han}{2,8}?)(?=[，,的（(\s]|$)/u.exec(text) ?? []
  ).slice(1);
/**
 * Splits a list of goods. It ends at the first comma, unless commas separate its items: "液压接头、法兰，拥有 120 台车床".
 */
const listIn = (text: string): string[] =>
  (/^[^，,]*[、和与及]/.exec(text) ? text.replace(/[，,].*$/, '') : text)
    .replaceAll(/[（(][^）)]*[）)]/g, '')
    .replace(/(?:等|的?(?:设计|研发|生产|制造|出口|销售|工厂|厂家|企业|公司)).*$/, '')
    .split(/[、，,/和与及]|以及/)
    .map((name) => name.trim())
    .filter(
      (name) =>
        name.length >= 2 &&
        name.length <= 20 &&
        !/\d{4}|员工|出口|年|市场|客户/.test(name) &&
        withoutMarkets(name).trim() !== '',
    );

const IN_ENGLISH = /\b(?:makes?|manufactures?|produces?|speciali[sz]\w+ in) ([a-z][a-z' ,-]+)/i;
const englishListIn = (text: string): string[] =>
  (IN_ENGLISH.exec(text)?.[1] ?? '')
    .split(/,| and /)
    .map((name) => name.trim())
    .filter((name) => name.length > 2);

/** Words for the kind of document, which are removed from its title. */
const OFFER = /报价[单表]?|价格表|价目表|产品(?:目录|手册|介绍|清单|资料|图册)|目录|图册/;
const PAPER = /最新|外贸|出口|公司|\d{4}\s*年?|[\s_\-()（）]|\.\w+$/g;
/** The goods named in a title such as "竹制餐具报价单.pdf", for documents without other readable text. */
function goodsInTitle(text: string): string[] {
  const title = /^# (.+)/.exec(text)?.[1] ?? '';
  const name = title.replace(OFFER, '').replaceAll(PAPER, '');
  return /^\p{sc=Han}{2,12}$/u.test(name) && (OFFER.test(title) || isKnownGoods(name)) ? [name] : [];
}

/** The English name in brackets after the Chinese one, for goods without an English name in any table. */
function englishIn(pages: readonly Page[], { name, english }: Product): string {
  if (isLatin(english)) return english;
  const englishNames = pages.flatMap(({ text }) =>
    text
      .split(name)
      .flatMap((after) => /^\s*[（(/]?\s*([A-Za-z][A-Za-z' -]{2,40}[a-z])/.exec(after)?.[1] ?? []),
  );
  return englishNames[0] ?? english;
}

/** All goods in the documents: first those that the company says it makes, then those in its price lists. */
export function findGoods(pages: readonly Page[]): Product[] {
  const priced = pages.flatMap(({ text }) => goodsInPriceLists(text));
  const stated = pages.flatMap(({ text }) => {
    const statement = MADE.exec(text)?.[1] ?? '';
    return [...categoryIn(statement), ...listIn(statement), ...englishListIn(text)];
  });
  const titled = pages.flatMap(({ text }) => goodsInTitle(text));
  const names = stated.length || priced.length ? stated : titled;
  const main = names.map((name) => {
    const product = goodsByName(name);
    const like = priced.find((one) => one.name.includes(name)) ?? priced[0];
    return { ...product, ...(like ? { price: like.price, hsCode: product.hsCode || like.hsCode } : {}) };
  });
  const all = [...main, ...(main.length || !priced.length ? [] : titled.map(goodsByName)), ...priced];
  return all
    .filter(({ name }, index) => all.findIndex((other) => other.name === name) === index)
    .map((product) => ({ ...product, english: englishIn(pages, product) }));
}
