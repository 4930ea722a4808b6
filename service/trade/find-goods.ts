import { requestIn, understand } from '../chat/scripts/understand';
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

/** The goods that a user says he makes or sells: "我们是做竹制餐具的", but not those of "想找橱柜厂". */
export function findStatedGoods(text: string): Product | undefined {
  const { introduces, meanings } = understand(text);
  const request = requestIn(text);
  if (!introduces || (request === text && meanings[0] === 'buyers')) return undefined;
  // "公司英文名是……" names no goods.
  const about = (request === text ? text : text.slice(0, -request.length)).replaceAll(
    /[^，。,；;]*(?:[改换写]成|加上|署名|英文名)[^，。；;]*/g,
    '',
  );
  const listed = about
    .split(/[，。,；;！!\n]/)
    .map((clause) => findGoods([{ path: '', text: clause }]))
    .find(({ length }) => length > 1);
  return listed ? goodsByName(listed.map(({ name }) => name).join('、')) : findGoodsIn(about);
}
