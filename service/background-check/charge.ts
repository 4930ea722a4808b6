import { accountOf } from '../account/seed';
import { checkCanPay } from '../chat/answer/check-can-pay';
import type { World } from '../core/world';
import { bookPoints, spendPoints } from '../credit/ledger';
import { CHECK_PRICE, freeChecks, freeChecksUsed } from './quota';
import type { CheckedCompany, CheckTask } from './records';

/** Members of an organisation are not charged. */
const isEnterprise = (world: World, user_id: string): boolean =>
  accountOf(world, user_id).org_status === 'active';

function takeFreeChecks(world: World, user_id: string, count: number): void {
  const used = world.get(freeChecksUsed);
  used[user_id] = Math.max(0, (used[user_id] ?? 0) + count);
}

/** Takes free checks first, then points; refuses before anything is taken. */
export function charge(world: World, { user_id, chat_id }: CheckTask, items: CheckedCompany[]): void {
  if (isEnterprise(world, user_id)) return;
  const free = Math.min(items.length, freeChecks(world, user_id).remaining);
  const paid = items.length - free;
  const points = paid * CHECK_PRICE;
  checkCanPay(world, user_id, points);
  if (points)
    spendPoints(world, {
      user_id,
      operation: '公司背景调查',
      points,
      item_count: paid,
      ...(chat_id === null ? {} : { chat_id }),
    });
  takeFreeChecks(world, user_id, free);
  items.forEach((item, index) => (item.paid = index < free ? 'free' : 'points'));
}

/** For a company that could not be checked: a free check comes back before points do. */
export function giveBack(world: World, { user_id, chat_id, items }: CheckTask, item: CheckedCompany): void {
  if (!item.paid) return;
  const free = items.find(({ paid }) => paid === 'free');
  if (free) {
    takeFreeChecks(world, user_id, -1);
    // What this company has cost now stands for the other one.
    free.paid = item.paid;
  } else
    bookPoints(world, {
      user_id,
      operation: '公司背景调查',
      title: `${item.company_name} 背调未完成，退回`,
      points: CHECK_PRICE,
      item_count: 1,
      ...(chat_id === null ? {} : { chat_id }),
    });
  item.paid = null;
}
