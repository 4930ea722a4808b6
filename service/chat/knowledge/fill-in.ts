import { POINTS_PER_COMPANY } from '../../agents/prices';
import { CHECK_PRICE } from '../../background-check/quota';
import { companyInEnglish, factsInEnglish } from '../../outreach/texts/facts';
import { rowsOf } from '../../outreach/texts/sentence';
import { countriesOfRegions, findMarkets, type Market } from '../../prospects/markets';
import type { CompanyFacts } from '../../trade/company-facts';
import { goodsAskedAbout } from '../../trade/find-goods';
import { englishName, isLatin, type Product } from '../../trade/goods';
import { SALES_TEAM } from '../../trade/example';
import { companyNameIn } from '../../trade/names-in-english';
import { amountInEnglish } from '../../trade/sentences';
import type { ScriptInput } from '../scripts/script';
import { countryOf, isInEuropeanUnion } from './countries';
import goodsMarkets from './goods-markets.txt?raw';
import tests from './goods-tests.txt?raw';
import { rateAnswer } from './relevance';
import chapters from './tariff-chapters.txt?raw';

/** What a table tells about goods, by words in their names; the longest word counts: "纸箱" rather than "箱". */
const tellsOf = (table: string, product?: Product): string[] =>
  rowsOf(table)
    .flatMap(([words = '', ...rest]) => words.split(' ').map((word) => ({ word, rest })))
    .filter(({ word }) => product?.name.includes(word))
    .toSorted((one, other) => other.word.length - one.word.length)[0]?.rest ?? [];

/** The tests that the goods need in the first country in question; '' for goods without special ones. */
function testsFor({ product, markets: [market] }: Question): string {
  const [europe, america] = tellsOf(tests, product);
  if (!product || !europe) return '';
  const isEuropean = market && isInEuropeanUnion(market);
  const asked = market?.code === 'US' ? america : isEuropean ? europe : `欧盟看 ${europe}；美国看 ${america}`;
  return `**${product.name}**：${asked}。`;
}

/** What the first two digits of a tariff code stand for; 77 is not in use. */
const CHAPTERS = chapters.trim().split(/[|\n]/);

/** What a tariff code in a text stands for; '' without a code. */
function explainTariffCode(text: string): string {
  const [code = '', chapter] = /(?<!\d)(\d\d)\d\d(?:\.?\d\d){0,3}(?!\d| ?年)/.exec(text) ?? [];
  const name = CHAPTERS[Number(chapter) - 1];
  return name ? `**${code}** 在第 ${chapter} 章：${name}。` : '';
}

/** How many cartons of the given size fit into containers; '' without a size. */
function countCartons(text: string): string {
  const [, ...sides] =
    /(\d+(?:\.\d+)?)\s*(?:cm|厘米|公分)?\s*[*×xX乘]\s*(\d+(?:\.\d+)?)\s*(?:cm|厘米|公分)?\s*[*×xX乘]\s*(\d+(?:\.\d+)?)/.exec(
      text,
    ) ?? [];
  const volume = sides.reduce((total, side) => total * Number(side), 1) / 1_000_000;
  if (!sides.length || volume < 0.001) return '';
  const count = (space: number) => Math.floor(space / volume);
  return `单箱 ${volume.toFixed(3)} 立方米：小柜约 **${count(28)} 箱**，大柜约 **${count(58)} 箱**，高柜约 **${count(68)} 箱**。`;
}

/** The offer that a request describes, with gaps for what it omits: "500 sets at USD 18.5 each, FOB Ningbo". */
const offerWith = ({ amount = '', price = '[price]', term = 'FOB [port]' }: CompanyFacts): string =>
  `${amountInEnglish(amount) ?? '[quantity]'} at USD ${price} each, ${term}`;

interface Question {
  input: ScriptInput;
  /** The goods in question, else the user's own; undefined if nobody knows them. */
  product: Product | undefined;
  /** The countries in question. */
  markets: Market[];
}

/** What the placeholders in the answers stand for. Without a country, lines about it are left out. */
const PLACEHOLDERS: Record<string, (question: Question) => string> = {
  产品: ({ product }) => product?.name ?? '你的产品',
  商品: ({ product }) => product?.name ?? '保温杯',
  products: ({ product, input }) => (product ? englishName(product, input.trade.englishNames) : 'products'),
  英文名: ({ product }) =>
    isLatin(product?.english ?? '') ? `**${product!.name}**：${product!.english}。` : '',
  sender: ({ input }) => input.trade.sender,
  company: ({ input: { trade, text } }) =>
    companyInEnglish({ ...trade, company: companyNameIn(text) || trade.company }) || 'About us',
  me: ({ input: { trade } }) => (trade.sender === SALES_TEAM ? '' : `my name is ${trade.sender}, and `),
  facts: ({ input }) => factsInEnglish('成立 员工 产能 认证 BSCI 地址', input.trade).join(' '),
  国家: ({ markets: [market] }) => market?.name ?? '目标国家',
  国家特点: ({ markets }) => markets.map((one) => `- **${one.name}**：${countryOf(one).values}。`).join('\n'),
  // A single country is rather the one that the user has.
  国家对比: (question) => (question.markets.length > 1 ? PLACEHOLDERS['国家特点']!(question) : ''),
  国家要求: ({ markets }) => markets.map((one) => `- **${one.name}**：${countryOf(one).papers}。`).join('\n'),
  检测: testsFor,
  适合的国家: ({ product }) =>
    tellsOf(goodsMarkets, product)
      .map((countries) => `**${product!.name}**先看${countries}。`)
      .join(''),
  起订量: ({ input: { trade } }) => amountInEnglish(trade.facts.moq ?? '') ?? '500 pcs',
  报价: ({ input }) => offerWith(input.trade.facts),
  税号: ({ input }) => explainTariffCode(input.text),
  装箱数: ({ input }) => countCartons(input.text),
  找客户价格: () => String(POINTS_PER_COMPANY.withoutContacts),
  背调价格: () => String(CHECK_PRICE),
};

/** The score from which a point is what the question asks for. */
const ASKED = 7;
/** What questions ask for, and how answers tell it. */
const FACTS = [
  [/多久|几[天周个]|多长|什么时候/, /\d[^，。]{0,4}[天周月年]|[一两三半][天周年个]|当天/],
  [/多少钱|费|贵|要.{0,2}钱|便宜/, /\d[^，。]*(?:元|%|小鱼干)|费|[百千万]元/],
  [/谁/, /由|[你他]付|客户[出付]/],
] as const;
/** Writes a row as a point: "| 日本 | 2–5 天 |" becomes "- **日本**：2–5 天。". */
const rowToPoint = (line: string): string =>
  line.replace(/^\| (.+?) +\| (.+?) *\|$/, '- **$1**：$2。').replaceAll(/ *\| */g, '，');
/** The points and rows of an answer that a question names, as sentences. */
function linesAsked(lines: readonly string[], known: string, text: string, least = ASKED): string[] {
  const markets = findMarkets(text);
  const rate = (line: string) => {
    // "**英国**：", "| 英国 |"
    const label = /^(?:- \*\*|\| )([^*|]+)/.exec(line)?.[1] ?? '';
    const isThere = ({ code, name }: Market) =>
      label.includes(name) || countriesOfRegions(label).flat().includes(code);
    const score = rateAnswer(text, line, known) + 2 * rateAnswer(text, label, known);
    const isFact = FACTS.some(([question, fact]) => question.test(text) && fact.test(line));
    return score + (markets.some(isThere) ? 2 * ASKED : 0) + (isFact ? ASKED / 2 : 0);
  };
  return lines
    .filter((line, at) => !/^>|：$/.test(line) && !lines[at + 1]?.startsWith('| -') && rate(line) > least)
    .toSorted((one, other) => rate(other) - rate(one))
    .slice(0, 2);
}
const toSentence = (line: string): string => rowToPoint(line).replace(/^(?:-|\d+\.) /, '');
/** Begins with the points or the rows of a table that the question names. */
function startWithAsked(answer: string, heading: string, text: string): string {
  const lines = answer.split('\n');
  // Short answers are read as a whole.
  if (lines.length < 6) return answer;
  const asked = linesAsked(lines, heading + answer.split('\n\n').find((part) => !part.startsWith('{')), text);
  // Tables and steps stay complete.
  const others = lines.filter((line) => /^[|\d]/.test(line) || !asked.includes(line));
  return [...asked.map((line) => `${toSentence(line)}\n`), ...others].join('\n');
}
/** The part of an answer that a further question is about; '' if there is none. */
export const partAsked = (answer: string, text: string): string =>
  linesAsked(answer.split('\n'), '', text, ASKED / 3)
    .map(toSentence)
    .join('\n\n');

/** Replaces the placeholders of an answer by what the question is about. `asked` is the part of it that the answer is for. */
export function fillIn(answer: string, input: ScriptInput, heading: string, asked = input.text): string {
  const { trade, text } = input;
  const product = goodsAskedAbout(text) ?? (trade.isExample ? undefined : trade.goods[0]);
  const question = { input, product, markets: findMarkets(text).slice(0, 3) };
  return startWithAsked(answer, heading, asked)
    .replaceAll(
      /\{([^{}]+)\}/g,
      (all, name: string) => PLACEHOLDERS[name]?.(question) ?? input.figures?.[name] ?? all,
    )
    .replaceAll(/\n{3,}/g, '\n\n')
    .trim();
}
