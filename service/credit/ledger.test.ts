import { expect, test } from 'vitest';
import { ACCOUNTS, ORGANIZATION } from '../account/seed';
import { requestAs } from '../ask';
import { frozenClock, MINUTE } from '../core/clock';
import { createService } from '../core/service';
import { organizationBalance, quotaOf, spendPoints } from './ledger';

test('a member with a quota spends the organisation’s points up to the monthly quota', async () => {
  const service = createService({ clock: frozenClock({ at: Date.parse('2026-10-31T15:59:00Z') }) });
  const { world, clock } = service;
  const ask = requestAs(service, 'quota');
  const { user_id } = ACCOUNTS.quota;
  const read = async (path = '') => (await ask('GET', `/users/${user_id}/points${path}`)).json();
  const balanceBefore = organizationBalance(world, ORGANIZATION.id);
  const { data: before } = await read();
  const left = before.quota.quota_points - before.month_used_points;
  const spend = (points: number) =>
    spendPoints(world, { user_id, operation: '客户挖掘', points, chat_id: 7, item_count: 3 });

  expect(() => spend(left + 1)).toThrow(expect.objectContaining({ status: 402, code: 40001 }));
  spend(left);
  expect(() => spend(1)).toThrow('请联系管理员提升额度');
  expect((await read()).data).toMatchObject({
    available_points: before.available_points,
    month_used_points: before.quota.quota_points,
  });
  expect(organizationBalance(world, ORGANIZATION.id)).toBe(balanceBefore - left);
  expect((await read('/flows')).data.items[0]).toMatchObject({
    total_points: -left,
    chat_id: 7,
    item_count: 3,
    points_details: [{ title: '客户挖掘', points: left, biz_group: 10 }],
  });

  // Midnight in China.
  clock.advance(MINUTE);
  expect(quotaOf(world, user_id).month_used_points).toBe(0);
  spend(1);
});
