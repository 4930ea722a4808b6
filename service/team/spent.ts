import { ACCOUNTS } from '../account/seed';
import { chats } from '../chat/seed';
import { HOUR, monthStart } from '../core/clock';
import type { World } from '../core/world';
import type { Operation } from '../credit/operations';
import type { LedgerEntry } from '../credit/records';
import { COLLEAGUES } from './colleagues';

interface Spent {
  operation: Operation;
  points: number;
  age: number;
  more: Partial<LedgerEntry> & { user_id: string };
}

const WORK: [operation: Operation, points: number, more: Partial<LedgerEntry>][] = [
  ['客户挖掘', -30, { item_count: 30 }],
  ['邮件触达', -2, { title: '触达 Nordic Tools AB 消耗', item_count: 1 }],
  ['公司背景调查', -10, { item_count: 1 }],
  ['批量导入潜客', -45, { title: '', remark: '批量导入广交会名单.xlsx', item_count: 45 }],
  ['市场报告', 0, {}],
  ['社媒触达', -3, { title: '触达 Hartwell & Finch Ltd 消耗', item_count: 1 }],
  ['获取联系人', -12, { item_count: 4 }],
];
const EARLIER = 35;
const IN_CHATS: readonly Operation[] = ['客户挖掘', '公司背景调查', '市场报告', '获取联系人'];

/** Points that the members of the seed organisation received and spent, except for `quota`, which has its own entries. */
export function organizationSeed(world: World, born: number): Spent[] {
  const chatsOf = (user_id: string) =>
    world
      .get(chats)
      .filter((chat) => chat.user_id === user_id)
      .map(({ id }) => id);
  const [own, other] = [chatsOf(ACCOUNTS.admin.user_id), chatsOf(ACCOUNTS.quota.user_id)];
  const thisMonth = born - monthStart(born);

  // What each colleague used of the monthly quota, in four entries since the beginning of the month.
  const used = COLLEAGUES.flatMap(({ user_id, used: total = 0 }) =>
    [0.4, 0.3, 0.2, 0.1].flatMap((share, index): Spent[] =>
      total
        ? [
            {
              operation: '客户挖掘',
              points: -total * share,
              age: Math.min((7 + index * 26) * HOUR, thisMonth),
              more: { user_id, item_count: total * share, chat_id: other[0] ?? null },
            },
          ]
        : [],
    ),
  );
  const charges = Array.from({ length: EARLIER + 15 }, (_, index): Spent => {
    const [operation, points, more] = WORK[index % WORK.length]!;
    const isRecent = index < 15;
    const times = isRecent ? 1 : 20;
    const isOwn = index % 3 === 0;
    const chat = (isOwn ? own : other)[0] ?? null;
    return {
      operation,
      points: points * times,
      age: isRecent ? Math.min((2 + index * 5) * HOUR, thisMonth) : thisMonth + (index - 14) * 95 * HOUR,
      more: {
        ...more,
        item_count: more.item_count ? more.item_count * times : null,
        user_id: isOwn ? ACCOUNTS.admin.user_id : COLLEAGUES[3 + (index % 2) * 8]!.user_id,
        chat_id: IN_CHATS.includes(operation) ? chat : null,
      },
    };
  });
  const received = [1, 2, 3, 4, 5].map((months): Spent => ({
    operation: '会员每月赠送',
    points: 3000,
    age: born - monthStart(born, -months),
    more: { user_id: ACCOUNTS.admin.user_id },
  }));
  return [...used, ...charges, ...received];
}
