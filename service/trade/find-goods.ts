import { commasForBlanks } from '../chat/scripts/evidence';
import { OWN_CLAUSE } from '../chat/scripts/named-goods';
import { withoutDetails } from '../chat/knowledge/similarity';
import { divide } from '../chat/scripts/customers';
import { understand } from '../chat/scripts/understand';
import { wordingOf } from '../chat/scripts/wordings';
import { onlyKnown } from '../outreach/texts/sentence';
import { capitalized, goodsByName, isLatin, type Product } from './goods';
import { companyNameIn } from './names-in-english';
import { cityIn } from './places';
import { goodsAtEnd, KIND_NAMES, translateGoods } from './words';

const BUYERS = /(?=的|进口|采购|批发|经销|分销|代理|贸易|连锁|客户|买家)/;
/** The goods named in a request, with the user's own English name if one follows: "竹砧板 bamboo boards". */
export function findGoodsIn(text: string): Product | undefined {
  const { goods: named, meanings } = understand(text);
  // "汽配批发商" are rather a kind of buyers if the text names other goods.
  const goods = named || (meanings.includes('buyers') && text.split(BUYERS).map(goodsAtEnd).find(Boolean));
  if (!goods) return undefined;
  const [, name = goods, english = isLatin(goods) ? goods : ''] =
    /^(.*\p{sc=Han})\s*([a-z][\w '-]+)$/iu.exec(goods) ?? [];
  return { ...goodsByName(name), ...onlyKnown({ english: capitalized(english) }) };
}

/** The goods that a question is about, also if it only mentions them: "巴西进口轮胎关税高吗". */
export function goodsAskedAbout(text: string): Product | undefined {
  const ends = Array.from(text.matchAll(/\p{sc=Han}/gu), ({ index }) => goodsAtEnd(text.slice(0, index + 1)));
  const [longest] = ends.toSorted((one, other) => other.length - one.length);
  return findGoodsIn(text) ?? (longest ? goodsByName(longest) : undefined);
}

const WITHOUT_GOODS = wordingOf('without goods');

/** The goods that a user says he makes or sells: "我们是做竹制餐具的", but not those of "想找橱柜厂", nor his company's name. */
export function findStatedGoods(typed: string): Product | undefined {
  const { introduces, goods, meanings } = understand(typed);
  const searches = introduces && meanings[0] === 'buyers';
  const text = commasForBlanks(searches ? divide(typed).own : typed).replaceAll(WITHOUT_GOODS, '');
  const company = companyNameIn(text);
  return (
    (company && findGoodsFor(text.replace(company, ''))) ||
    findGoodsFor(text) ||
    (searches && goods ? goodsByName(goods) : undefined)
  );
}
const BUSINESS = wordingOf('business');
/** The goods of "天津的镀锌铁丝厂，丝径0.3到5毫米" and "宁波慈溪，吹风机和卷发棒，…". */
function goodsOfMaker(text: string): string {
  const clauses = text.split(/[，,。！!\s]+/).slice(0, 3);
  // "佛山瓷砖厂，做抛光砖"
  if (OWN_CLAUSE.test(withoutDetails(clauses.join('，').replaceAll(/做了|做得/g, '')))) return '';
  const names = clauses.map((clause) => {
    const at = clause.search(BUSINESS);
    const city = cityIn(clause);
    const words = clause
      .slice(clause.indexOf(city) + city.length, at < 0 ? undefined : at)
      .replace(/^的/, '');
    return at >= 0 ? goodsAtEnd(words) : isListOfGoods(words) ? words : '';
  });
  return names.find(Boolean) ?? '';
}
const isListOfGoods = (text: string): boolean =>
  text
    .split(/[、和]/)
    .every(
      (one) => one.length > 1 && goodsAtEnd(one) === one && !/材[料质]$/.test(one) && !KIND_NAMES.has(one),
    );

function findGoodsFor(text: string): Product | undefined {
  const { introduces, goods: named } = understand(text);
  const maker = introduces ? goodsOfMaker(text) : '';
  const goods = maker && !(named.includes(maker) && translateGoods(named)) ? maker : named;
  if (!introduces || !text.includes(goods)) return undefined;
  // "球阀，闸阀"
  const [start = '', ...clauses] = (text.split(goods)[1] ?? '').split(/[，,\s]+/);
  const end = clauses.findIndex((clause) => !isListOfGoods(clause) || /[、和]/.test(clause));
  const more = goods && /^的?$/.test(start) ? clauses.slice(0, end < 0 ? undefined : end) : [];
  return more.length || goods !== named ? goodsByName([goods, ...more].join('、')) : findGoodsIn(text);
}
