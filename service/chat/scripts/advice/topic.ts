import { findMarkets, type Market } from '../../../prospects/markets';
import type { Trade } from '../../../trade/example';
import { findGoodsIn } from '../../../trade/find-goods';
import type { ScriptInput } from '../script';
import type { Subject } from '../understand';

/** A question, with what its answer may refer to. */
export interface Question extends ScriptInput {
  /** The goods in question, else the user's own; "你的产品" when both are unknown. */
  goods: string;
  /** The countries named in the question; a region stands for several. */
  markets: Market[];
}
export type Answers = { [subject in Subject]?: string | ((question: Question) => string) };

export const ownGoods = ({ goods, isExample }: Trade): string => (isExample ? '你的产品' : goods[0].name);

export const readQuestion = (input: ScriptInput): Question => ({
  ...input,
  goods: findGoodsIn(input.text)?.name ?? ownGoods(input.trade),
  markets: findMarkets(input.text),
});

/** A request that the user can send to find buyers. */
export const searchRequest = ({ goods, trade }: Question, country: string): string =>
  `“帮我找 5 家${country}的${goods === '你的产品' ? trade.goods[0].name : goods}进口商”`;
