import type { Trade } from './example';
import { areAmong, goodsOf, type Product } from './goods';

/** Searches for these find kinds of buyers, not of goods: "酒店用品批发商". */
export const isCategory = (goods: string): boolean =>
  /(?:[用食产商礼饰]品|百货|建材|[器耗]材|材料|设备|机械|配件|零件|五金|家居|家纺|卫浴|洁具|[家文玩厨餐渔工]具|布草|包装|茶叶|服装|电器)$/.test(
    goods,
  );

/** What the user offers to a company in mails, and what the company is known to buy. */
export interface Offer {
  product: Product;
  bought?: Product;
}
export function offerTo(company: Parameters<typeof goodsOf>[0], { goods, isStated }: Trade): Offer {
  const found = goodsOf(company);
  const isOwn = found && goods.some((one) => areAmong(found, one));
  // The user's "太阳镜" are a kind of "眼镜", and his "LED灯带" of "灯具".
  const [{ name }] = goods;
  const isKind =
    found &&
    (isCategory(found.name) ||
      found.name.at(-1) === name.at(-1) ||
      name.includes(found.name.replace(/[具叶类子]$/, '')));
  if (!found) return { product: goods[0] };
  return { product: isOwn || !isStated || !isKind ? found : goods[0], bought: found };
}
