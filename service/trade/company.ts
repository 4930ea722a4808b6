import { patternOf, patternsOf } from '../edit-requests/patterns';
import { wordingOf } from '../chat/scripts/wordings';
import { withoutPlaces } from '../prospects/markets';
import { englishBeside } from './english-names';
import { goodsByName, type Product } from './goods';
import type { Page } from './company-facts';
import { goodsInPriceLists } from './price-lists';
import { goodsAtEnd } from './words';

const NAMED = patternsOf('company name');
/** The company name in the documents. */
export const findCompanyName = (pages: readonly Page[]): string =>
  NAMED.flatMap((words) => pages.map(({ text }) => words.exec(text)?.[1] ?? '')).find(Boolean) ?? '';

const MADE = patternsOf('goods made');
const NO_GOODS = wordingOf('no goods');
/** The category after a list of examples: "养蜂器具" in "摇蜜机、巢础等养蜂器具". */
const categoryIn = (text: string): string[] =>
  (
    /[、和与及][^，,]*?等(?!产品|系列|各类|多种|出口)(\p{sc=Han}{2,8}?)(?=[，,的（(\s]|$)/u.exec(text) ?? []
  ).slice(1);
/** The goods of a list. It ends at the first comma, unless commas separate its items: "液压接头、法兰，拥有 120 台车床". */
function goodsIn(statement: string): string[] {
  const list = statement.replace(/^[^：:，]*[：:]/, '').replaceAll(/[（(][^）)]*[）)]/g, '');
  const names = (/^[^，,]*[、和与及]/.test(list) ? list.replace(/[，,].*$/, '') : list)
    .replace(
      /(?:等|的?(?:设计|研发|生产|制造|加工|出口|销售|工厂|厂家|企业|公司)|的(?:高新|专业|现代|综合|大型|知名)).*$/,
      '',
    )
    .split(/[、，,/和与及]|以及/)
    .map((name) =>
      name
        .trim()
        .replace(
          /^(?:主要|包括|例如|[做有是])+|(?:已|近|超过)?\s*[\d一二三四五六七八九十]+\s*多?年$|的$/g,
          '',
        )
        .trim(),
    );
  const end = names.findIndex((name) => NO_GOODS.test(name));
  return names
    .slice(0, end < 0 ? undefined : end)
    .filter((name) => name.length >= 2 && name.length <= 20 && withoutPlaces(name).trim() !== '');
}

const IN_ENGLISH = /\b(?:makes?|manufactures?|produces?|speciali[sz]\w+ in) ([a-z][a-z' ,-]+)/i;
const ENGLISH_VERB = wordingOf('english verb');
const englishListIn = (text: string): string[] =>
  (IN_ENGLISH.exec(text)?.[1] ?? '')
    .split(/,| and /)
    .map((name) => name.trim())
    .filter((name) => name.length > 2 && !ENGLISH_VERB.test(name));

const OFFER = patternOf('offer');
const ABOUT = /介绍|简介|资料/;
const PAPER = /最新|外贸|出口|公司|\d{4}\s*年?|[\s_\-()（）]|\.\w+$/g;
/** The goods named in a title such as "竹制餐具报价单.pdf", for documents without other readable text. */
function goodsInTitle(text: string): string[] {
  const title = /^# (.+)/.exec(text)?.[1] ?? '';
  const name = title.replace(OFFER, '').replaceAll(PAPER, '');
  const isGoods = !ABOUT.test(name) && (OFFER.test(title) || goodsAtEnd(name));
  return isGoods && /^\p{sc=Han}{2,12}$/u.test(name) ? [name] : [];
}

/** All goods in the documents: first those that the company says it makes, then those in its price lists. */
export function findGoods(pages: readonly Page[]): Product[] {
  const everything = pages.map(({ text }) => text).join('\n');
  const priced = pages.flatMap(({ text }) => goodsInPriceLists(text));
  const stated = pages.flatMap((page) => {
    // Goods may stand on the lines below their heading.
    const text = page.text.replaceAll(
      /(?<=产品|品类)[:：]?((?:\n[- ]*[^\n，。：:]{2,30}(?=\n|$))+)/g,
      (_, lines: string) => `：${lines.trim().replaceAll(/\n[- ]*/g, '、')}\n`,
    );
    const named = MADE.map((words) => words.exec(text)?.[1] ?? '')
      .map((statement) => [...categoryIn(statement), ...goodsIn(statement)])
      .find(({ length }) => length);
    return [...(named ?? []), ...englishListIn(text)];
  });
  const titled = pages.flatMap(({ text }) => goodsInTitle(text));
  const names = stated.length || priced.length ? stated : titled;
  const main = names.map((name) => {
    const product = goodsByName(name);
    const { price, hsCode } = priced.find((one) => one.name.includes(name)) ?? priced[0] ?? product;
    return { ...product, price, hsCode: product.hsCode || hsCode };
  });
  const all = [...main, ...(main.length || !priced.length ? [] : titled.map(goodsByName)), ...priced];
  return all
    .filter(({ name }, index) => all.findIndex((other) => other.name === name) === index)
    .map((product) => ({ ...product, english: englishBeside(product.name, everything) ?? product.english }));
}
