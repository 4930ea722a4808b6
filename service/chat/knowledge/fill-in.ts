import { POINTS_PER_COMPANY } from '../../agents/prices';
import { CHECK_PRICE } from '../../background-check/quota';
import { findMarkets, type Market } from '../../prospects/markets';
import type { CompanyFacts } from '../../trade/company-facts';
import { findGoodsIn } from '../../trade/find-goods';
import { englishName, type Product } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import type { ScriptInput } from '../scripts/script';
import { countryOf, isInEuropeanUnion, regionOf } from './countries';
import { explainTariffCode } from './tariff-chapters';

/** Tests that buyers in the European Union and in the United States ask for, by the kind of goods. */
const TESTS: [goods: RegExp, europe: string, america: string][] = [
  [/儿童|婴儿|玩具|童装|积木|奶瓶/, 'CE 标志和 EN 71', 'CPSIA，玩具还有 ASTM F963'],
  [/餐具|厨具|杯|碗|盘|锅|壶|筷|勺|砧板|菜板|餐盒/, '食品接触 1935/2004', 'FDA 食品接触'],
  [
    /灯|电|LED|照明|智能|自动|充电|喂食器|饮水机|耳机|音箱|太阳能/i,
    'CE（安全与电磁兼容）和 RoHS',
    'UL 或 ETL，以及 FCC',
  ],
  [/毯/, 'REACH 有害物质', '防火测试（16 CFR 1630）和成分标签'],
  [/纺织|服装|衣|布|面料|毛巾|床品|窗帘|羊毛|袜|帽|围巾/, 'REACH 有害物质和成分标签', '成分标签'],
  [/家具|木|竹|柜|桌|椅/, 'REACH 有害物质，买家还可能要 FSC', '人造板按 TSCA Title VI 测甲醛'],
  [/化妆|护肤/, 'CPNP 通报和当地负责人', 'FDA 登记'],
  [/食品|茶|菇|零食|坚果|调味|蜂蜜|罐头|面条|大蒜|海鲜|果/, '农药残留和官方卫生证书', 'FDA 工厂注册'],
];

/** The tests that the goods need in the first country in question; '' for goods without special ones. */
function testsFor({ product, markets: [market] }: Question): string {
  const [, europe, america] = TESTS.find(([words]) => words.test(product?.name ?? '')) ?? [];
  if (!product || !europe) return '';
  const isAmerican = market?.code === 'US';
  const isEuropean = market && isInEuropeanUnion(market);
  const tests = isAmerican ? america : isEuropean ? europe : `欧盟看 ${europe}；美国看 ${america}`;
  return `**${product.name}**：${tests}。`;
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

/** What the user's points are, and what has used them. */
const describePoints = ({ points, lastCharge = [] }: ScriptInput): string =>
  lastCharge.map((one) => `刚才扣了 **${one.points}** 小鱼干，用在“${one.title}”。`).join('') +
  (points === undefined ? '' : `现在还剩 **${points}** 小鱼干。`);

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
  products: ({ product, input }) => (product ? englishName(product, input.trade.englishNames) : 'products'),
  sender: ({ input }) => input.trade.sender,
  国家: ({ markets: [market] }) => market?.name ?? '目标国家',
  国家特点: ({ markets }) =>
    markets.map((market) => `- **${market.name}**：看重${countryOf(market).values}。`).join('\n'),
  国家要求: ({ markets }) =>
    markets.map((market) => `- **${market.name}**：${countryOf(market).papers}。`).join('\n'),
  检测: testsFor,
  起订量: ({ input: { trade } }) => amountInEnglish(trade.facts.moq ?? '') ?? '500 pcs',
  报价: ({ input }) => offerWith(input.trade.facts),
  税号: ({ input }) => explainTariffCode(input.text),
  装箱数: ({ input }) => countCartons(input.text),
  扣费: ({ input }) => describePoints(input),
  找客户价格: () => String(POINTS_PER_COMPANY.withoutContacts),
  背调价格: () => String(CHECK_PRICE),
};

/** Words of headings that no question is about. */
const COMMON = /客户|对方|自己|怎么|什么|多少|可以|没有|一[个家次]|不[能要]|[了的吗呢几户]/;
/** Puts what a question names first: points about it above the opening, rows at the top of their table. */
function startWithAsked(answer: string, question: string, heading: string): string {
  const opening = answer.split('\n\n').find((part) => !part.startsWith('{')) ?? '';
  const isNew = (word: string) => question.includes(word) && !`${heading}${opening}`.includes(word);
  const isAsked = (line: string) =>
    line.match(/[A-Z]{3,}/g)?.some(isNew) ||
    (/^(?:- \*\*|\| )([^*|]+)/.exec(line)?.[1] ?? '').split(/[、，；（\s]+/).some((part) => {
      const pairs = Array.from(part.matchAll(/(?=(\p{sc=Han}{2}))/gu), ([, pair = '']) => pair);
      const words = pairs.filter((pair) => !COMMON.test(pair));
      return words.length > 0 && words.filter(isNew).length >= words.length / 2;
    });
  const isAnswered =
    opening.startsWith('>') ||
    (opening.match(/(?<=\*\*)[^*]+/g) ?? []).some((term) => question.includes(term));
  const lines = answer.split('\n');
  const points = lines.filter((line) => line.startsWith('- ') && isAsked(line) && !isAnswered);
  const rows = lines.filter((line) => line.startsWith('| ') && isAsked(line));
  const others = lines.filter((line) => !points.includes(line) && !rows.includes(line));
  others.splice(others.findIndex((line) => line.startsWith('| -')) + 1, 0, ...rows);
  return [...points.map((line) => `${line.slice(2)}\n`), ...others].join('\n');
}

/** Replaces the placeholders of an answer by what the question is about. */
export function fillIn(answer: string, input: ScriptInput, heading: string): string {
  const { trade, text } = input;
  const product = findGoodsIn(text) ?? (trade.isExample ? undefined : trade.goods[0]);
  const question = { input, product, markets: findMarkets(text).slice(0, 3) };
  return startWithAsked(answer, [text, ...question.markets.map(regionOf)].join(' '), heading)
    .replaceAll(/\{([^{}]+)\}/g, (all, name: string) => PLACEHOLDERS[name]?.(question) ?? all)
    .replaceAll(/\n{3,}/g, '\n\n')
    .trim();
}
