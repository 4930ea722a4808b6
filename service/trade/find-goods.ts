import { understand } from '../chat/scripts/understand';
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

/** The goods that a user says he makes or sells: "我们是做竹制餐具的". */
export const findStatedGoods = (text: string): Product | undefined =>
  understand(text).introduces ? findGoodsIn(text) : undefined;
