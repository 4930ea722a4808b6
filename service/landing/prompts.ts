import { fill } from '../outreach/texts/sentence';
import type { Trade } from '../trade/example';
import text from './prompts.json?raw';

/**
 * Batches of suggestions for an empty chat, about the user's own goods and markets. Without a text, the client sends the title; one
 * link has no page to open yet.
 */
export function promptBatches(base: string, { goods: [{ name: goods }], markets }: Trade): object[][] {
  const [first = '德国', second = '法国'] = markets.map((market) => market.name);
  const values = { base, goods, first, second };
  return JSON.parse(text, (_, value: unknown) =>
    typeof value === 'string' ? fill(value, values) : value,
  ) as object[][];
}
