import { ACCOUNTS } from '../account/seed';
import { chats } from '../chat/seed';
import { HOUR, monthStart, type World } from '../core';
import type { Operation } from '../credit/operations';
import type { LedgerEntry } from '../credit/records';
import { COLLEAGUES } from './colleagues';
import samples from './samples.json?raw';

type Charge = [operation: Operation, points: number, more: Partial<LedgerEntry>];
type Spent = [...Charge, age: number];
const CHARGES = (JSON.parse(samples) as { charges: Charge[] }).charges;
const EARLIER = 35;
const IN_CHATS: readonly Operation[] = ['客户挖掘', '公司背景调查', '市场报告', '获取联系人'];

/** Points that the members of the seed organisation received and spent, except for `quota`, which has its own entries. */
export function organizationSeed(world: World, born: number): Spent[] {
  const chatOf = (owner: string) => world.get(chats).find(({ user_id }) => user_id === owner)?.id ?? null;
  const [own, other] = [chatOf(ACCOUNTS.admin.user_id), chatOf(ACCOUNTS.quota.user_id)];
  const thisMonth = born - monthStart(born);

  // What each colleague used of the monthly quota, in four entries since the beginning of the month.
  const used = COLLEAGUES.flatMap(({ user_id, used: total = 0 }) =>
    (total ? [0.4, 0.3, 0.2, 0.1] : []).map((share, index): Spent => {
      const points = total * share;
      const more = { user_id, item_count: points, chat_id: other };
      return ['客户挖掘', -points, more, Math.min((7 + index * 26) * HOUR, thisMonth)];
    }),
  );
  const charges = Array.from({ length: EARLIER + 15 }, (_, index): Spent => {
    const [operation, points, more] = CHARGES[index % CHARGES.length]!;
    const isRecent = index < 15;
    const times = isRecent ? 1 : 20;
    const isOwn = index % 3 === 0;
    const details = {
      ...more,
      item_count: more.item_count ? more.item_count * times : null,
      user_id: isOwn ? ACCOUNTS.admin.user_id : COLLEAGUES[3 + (index % 2) * 8]!.user_id,
      chat_id: IN_CHATS.includes(operation) ? (isOwn ? own : other) : null,
    };
    const age = isRecent ? Math.min((2 + index * 5) * HOUR, thisMonth) : thisMonth + (index - 14) * 95 * HOUR;
    return [operation, points * times, details, age];
  });
  const { user_id } = ACCOUNTS.admin;
  const received = [1, 2, 3, 4, 5].map((months): Spent => [
    '会员每月赠送',
    3000,
    { user_id },
    born - monthStart(born, -months),
  ]);
  return [...used, ...charges, ...received];
}
