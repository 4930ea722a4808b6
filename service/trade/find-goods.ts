import { requestIn, understand } from '../chat/scripts/understand';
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

/** "公司英文名是……" names no goods, "有自己的模具" and "配玻璃盖" not those for sale. */
const WITHOUT_GOODS =
  /[^，。,；;]*(?:[改换写]成|加上|署名|英文名)[^，。；;]*|[，,；;](?:自?有自己的?|自有|自己有|配|送|附|自?带)[^，。,；;]*/g;

/** The goods that a user says he makes or sells: "我们是做竹制餐具的", but not those of "想找橱柜厂". */
export function findStatedGoods(typed: string): Product | undefined {
  const text = typed.replaceAll(WITHOUT_GOODS, '');
  const { introduces, goods } = understand(text);
  const request = requestIn(text);
  const about = request === text ? text : text.slice(0, -request.length);
  return introduces && about.includes(goods) ? findGoodsIn(text) : undefined;
}
