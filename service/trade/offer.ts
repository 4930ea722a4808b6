import type { ProspectCompany } from '../prospects/records';
import type { Trade } from './example';
import { goodsOf, type Product } from './goods';

/** Searches for these find kinds of buyers, not of goods: "酒店用品批发商". */
export const isCategory = (goods: string): boolean =>
  /(?:用品|食品|产品|商品|礼品|百货|建材|设备|布草)$/.test(goods);

/** What the user offers to a company in mails, and whether the company is known to buy it. */
export function offerTo(
  company: Pick<ProspectCompany, 'industry' | 'key_words'>,
  { goods, isExample }: Trade,
): { product: Product; isBuyer: boolean } {
  const found = goodsOf(company);
  if (!found) return { product: goods[0], isBuyer: false };
  const own = goods.find(({ name }) => name === found.name);
  if (own || isExample) return { product: own ?? found, isBuyer: true };
  // A factory for "弹簧机" that looks for buyers of "弹簧" sells machines.
  const wider = goods.find(({ name }) => name.includes(found.name));
  if (wider || (isCategory(found.name) && !goods.some(({ name }) => found.name.includes(name))))
    return { product: wider ?? goods[0], isBuyer: false };
  return { product: found, isBuyer: true };
}
