import { findMarkets, type Market } from '../../../prospects/markets';
import type { Trade } from '../../../trade/example';
import { findGoodsIn } from '../../../trade/find-goods';
import { isKnownGoods } from '../../../trade/goods';

/** A question, with what its answer may refer to. */
export interface Question {
  text: string;
  trade: Trade;
  /** The goods in question, else the user's own; "你的产品" when both are unknown. */
  goods: string;
  /** The countries named in the question; a region stands for several. */
  markets: Market[];
}

/** An answer to the questions that match; the first matching topic of a list is used. */
export type Topic = [words: RegExp, answer: string | ((question: Question) => string)];

export function readQuestion(text: string, trade: Trade): Question {
  const named = findGoodsIn(text)?.name ?? '';
  const own = trade.isExample ? '你的产品' : trade.goods[0].name;
  return { text, trade, goods: isKnownGoods(named) ? named : own, markets: findMarkets(text) };
}

/** A request that the user can send to find buyers. */
export const searchRequest = ({ goods, trade }: Question, country: string): string =>
  `“帮我找 5 家${country}的${goods === '你的产品' ? trade.goods[0].name : goods}进口商”`;
