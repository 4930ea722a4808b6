import { accountOf } from '../account/seed';
import { checkCanPay } from '../chat/answer/check-can-pay';
import type { World } from '../core';
import { bookPoints, spendPoints } from '../credit/ledger';
import { addFreeChecksUsed, CHECK_PRICE, freeChecks } from './quota';
import type { CheckedCompany, CheckTask } from './records';

/** Uses free checks first, then points. Throws before anything is charged. Members of an organisation pay nothing. */
export function charge(world: World, { user_id, chat_id }: CheckTask, items: CheckedCompany[]): void {
  if (accountOf(world, user_id).org_status === 'active') return;
  const freeCount = Math.min(items.length, freeChecks(world, user_id).remaining);
  const paid = items.length - freeCount;
  const points = paid * CHECK_PRICE;
  checkCanPay(world, user_id, points);
  if (points) spendPoints(world, { user_id, operation: '公司背景调查', points, item_count: paid, chat_id });
  addFreeChecksUsed(world, user_id, freeCount);
  items.forEach((item, index) => (item.paid = index < freeCount ? 'free' : 'points'));
}

/** Refunds a company that could not be checked. */
export function refund(world: World, { user_id, chat_id }: CheckTask, item: CheckedCompany): void {
  if (item.paid === 'free') addFreeChecksUsed(world, user_id, -1);
  if (item.paid === 'points')
    bookPoints(world, {
      user_id,
      operation: '公司背景调查',
      title: `${item.company_name} 背调未完成，退回`,
      points: CHECK_PRICE,
      item_count: 1,
      chat_id,
    });
  item.paid = null;
}
