import { understand } from '../chat/scripts/understand';
import { findGoods } from './company';
import { goodsByName, isLatin, type Product } from './goods';

/** The goods named in a request, with the user's own English name if one follows: "竹砧板 bamboo boards". */
export function findGoodsIn(text: string): Product | undefined {
  const { goods } = understand(text);
  if (!goods) return undefined;
  const [, name = goods, english = isLatin(goods) ? goods : ''] =
    /^(.*\p{sc=Han})\s*([a-z][\w '-]+)$/iu.exec(goods) ?? [];
  return {
    ...goodsByName(name),
    ...(english ? { english: english.charAt(0).toUpperCase() + english.slice(1) } : {}),
  };
}

const SAYS_WHAT_WE_MAKE = /(?:我们|我家|我厂|我司|工厂|公司)[^，。,找]{0,8}(?:做|生产|制造|卖|供|出口)/;

/** The goods that a user says he makes or sells: "我们是做竹制餐具的". */
export function findStatedGoods(text: string): Product | undefined {
  const { introduces, meanings } = understand(text);
  // "我想开发波兰的橱柜厂" names only the buyers, "公司英文名是……" no goods.
  const isOther = meanings[0] === 'buyers' || /[改换写]成|加上|署名|英文/.test(text);
  if (!introduces || (isOther && !SAYS_WHAT_WE_MAKE.test(text))) return undefined;
  const listed = text
    .split(/[，。,；;！!\n]/)
    .map((clause) => findGoods([{ path: '', text: clause }]))
    .find(({ length }) => length > 1);
  return listed ? goodsByName(listed.map(({ name }) => name).join('、')) : findGoodsIn(text);
}
