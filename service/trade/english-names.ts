import { defineData, type World } from '../core/world';
import type { Trade } from './example';

/** English names of goods that users have entered. */
const englishNames = defineData(
  'goods-in-english',
  (): { user_id: string; name: string; english: string }[] => [],
);

/** The id of a question for the English name of goods, asked before some work: "english:mail:刹车片". */
export const englishQuestionId = (work: string, name: string): string => `english:${work}:${name}`;
/** The work and the goods of such a question; undefined for other questions. */
export function readEnglishQuestion(id: unknown): { work: string; name: string } | undefined {
  const [, work = '', name = ''] = /^english:(\w+):(.*)$/s.exec(String(id)) ?? [];
  return work ? { work, name } : undefined;
}

export const storeEnglishName = (world: World, user_id: string, name: string, english: string): void =>
  void world.get(englishNames).push({ user_id, name, english });

/** The goods with the names that the user has entered; the same list if there are none. */
export function withEnglishNames(world: World, user_id: string, goods: Trade['goods']): Trade['goods'] {
  const own = world.get(englishNames).filter((one) => one.user_id === user_id);
  const [first, ...more] = goods.map((product) => ({
    ...product,
    english: own.findLast(({ name }) => name === product.name)?.english ?? product.english,
  }));
  return own.length && first ? [first, ...more] : goods;
}
