import { accountOf, mayManage, memberExpired } from '../account/seed';
import { Refusal } from '../core/answers';
import type { Call } from '../core/call';
import { newestBy, pageOf } from '../core/resource';
import { routes } from '../core/router';
import { quotaOf } from '../team/seed';
import { balanceOf, pointsFlows } from './ledger';

function owner(call: Call): string {
  const id = call.params['id'] ?? '';
  if (!mayManage(call.world, call.me, id)) throw new Refusal(403, '无权查看该用户');
  return id;
}

export default routes((on) => {
  on.get('/users/:id/points', (call) => {
    const { world } = call;
    const account = accountOf(world, owner(call));
    const { month_used_points, ...quota } = quotaOf(world, account.user_id);
    return {
      data: {
        account: {
          member_type: account.member_type,
          member_expired: memberExpired(world, account),
          member_expire_at: account.member_expire_at,
          package_discount_expire_at: null,
        },
        available_points: balanceOf(world, account.user_id),
        wechat_subscription: null,
        ...(account.org_status === 'active' ? { quota } : {}),
        month_used_points,
      },
    };
  });
  on.get('/member/background-check-quota', (call) => {
    const { world } = call;
    const account = accountOf(world, call.me);
    const free_total = account.member_type > 1 && !memberExpired(world, account) ? 10 : 1;
    const used = world
      .get(pointsFlows)
      .filter((flow) => flow.user_id === call.me && flow.title === '公司背景调查').length;
    return {
      data: {
        free_remaining: Math.max(0, free_total - used),
        free_total,
        expire_at: account.member_expire_at,
        next_expire_at: null,
        point_price: 60,
        is_enterprise: account.org_status === 'active',
      },
    };
  });
  on.get('/users/:id/points/flows', (call) => {
    const id = owner(call);
    const mine = call.world.get(pointsFlows).filter((flow) => flow.user_id === id);
    const { items, ...figures } = pageOf(call, mine.toSorted(newestBy('created_at')));
    return { data: { items }, ...figures };
  });
});
