import { accounts } from '../account/seed';
import { defineData, type World } from '../core';
import { findMarkets, type Market } from '../prospects/markets';
import type { ProspectCompany } from '../prospects/records';
import { goodsOf, newGoods, type Goods } from './goods';

/** What a user sells, and how his mails are signed. Mails say nothing else about him but what he has written himself. */
export interface Trade {
  /** Main goods first. */
  goods: [Goods, ...Goods[]];
  /** In English; '' when unknown. */
  company: string;
  sender: string;
  markets: Market[];
  /** Selling points for forms, in Chinese; '' when unknown. */
  strengths: string;
  /** The user has not named any goods yet, or not in English. */
  isUnknown?: boolean;
}

/** The trade of the seed accounts. */
export const LAMPS: Trade = {
  goods: [
    newGoods('灯具', 'LED luminaires'),
    { name: '筒灯', english: 'LED downlights', hsCode: '940511', price: 4.8 },
    { name: '露营灯', english: 'camping lanterns', hsCode: '851310', price: 7.9 },
    { name: '太阳能灯', english: 'solar garden lights', hsCode: '940541', price: 6.4 },
  ],
  company: 'Ningbo Landeng Lighting',
  sender: 'Lin Zhiyuan',
  markets: findMarkets('德国、波兰、意大利'),
  strengths: '7 天出样，30 天交货，CE 与 RoHS 齐全',
};

/** Stands in texts for goods that the user has not named yet. */
export const UNKNOWN_GOODS = '产品';
const UNKNOWN: Trade = {
  goods: [newGoods(UNKNOWN_GOODS)],
  company: '',
  sender: '',
  markets: [],
  strengths: '',
  isUnknown: true,
};

/** What the form in a chat asks for, once (`chat/work/details.ts`); '' when unknown. */
export interface Details {
  goods: string;
  english: string;
  company: string;
  sender: string;
}
const details = defineData('trade-details', (): (Details & { user_id: string })[] => []);
export const storeDetails = (world: World, user_id: string, entered: Details): void =>
  void world.get(details).push({ user_id, ...entered });

/** What the user has entered last. Seed accounts sell lamps until then, except for `newcomer`, who has just registered. */
export function tradeOf(world: World, user_id: string): Trade {
  const entered = world.ownedBy(details, user_id).at(-1);
  if (entered) {
    const { goods, english, company, sender } = entered;
    const main = newGoods(goods || UNKNOWN_GOODS, english || undefined);
    return { ...UNKNOWN, goods: [main], company, sender, isUnknown: !english };
  }
  const account = world.get(accounts).find((one) => one.user_id === user_id);
  return account && Date.parse(account.created_at) < world.data.born ? LAMPS : UNKNOWN;
}

/** Whether a company may buy the user's goods. Those of the tour were found for other goods. */
export function mayBuy({ goods, isUnknown }: Trade, company: ProspectCompany): boolean {
  const wanted = goodsOf(company);
  return isUnknown || !wanted || goods.some(({ name }) => name === wanted.name);
}

/** The lines below "Best regards". */
export const signatureOf = ({ sender, company }: Pick<Trade, 'sender' | 'company'>): string =>
  [sender, company].filter(Boolean).join('\n');
