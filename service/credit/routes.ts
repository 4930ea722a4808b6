import { accountOf, mayManage, memberExpired } from '../account/seed';
import { Refusal } from '../core/answers';
import type { Call } from '../core/call';
import { newestBy, pageOf } from '../core/resource';
import { routes } from '../core/router';
import { balanceOf, quotaOf } from './ledger';
import { pointsFlows } from './seed';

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
  on.get('/users/:id/points/flows', (call) => {
    const id = owner(call);
    const mine = call.world
      .get(pointsFlows)
      // What the organisation has bought is nobody's own.
      .filter((flow) => flow.user_id === id && (flow.purse === 'own' || flow.total_points < 0));
    const { items, ...figures } = pageOf(call, mine.toSorted(newestBy('created_at')));
    return { data: { items }, ...figures };
  });
});
