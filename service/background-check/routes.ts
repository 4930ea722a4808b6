import { accountOf } from '../account/seed';
import { Refusal } from '../core/answers';
import { monthStart } from '../core/clock';
import { routes } from '../core/router';
import { readObject } from '../storage/seed';
import { CHECK_PRICE, freeChecks } from './quota';

export default routes((on) => {
  on.get('/member/background-check-quota', (call) => {
    const { total, remaining } = freeChecks(call.world, call.me);
    const month = (later: number) => new Date(monthStart(call.clock.now(), later)).toISOString();
    return {
      data: {
        free_remaining: remaining,
        free_total: total,
        expire_at: month(1),
        next_expire_at: month(2),
        point_price: CHECK_PRICE,
        is_enterprise: accountOf(call.world, call.me).org_status === 'active',
      },
    };
  });
  /** Every report of a chat is read here, whatever it is about. */
  on.get('/background-check/reports/content', (call) => {
    const key = call.query.get('key') ?? '';
    const report = readObject(call.world, 'files', key);
    if (!report || key.split('/')[1] !== call.me) throw new Refusal(404, '报告不存在或已被删除');
    return { data: { key, content: new TextDecoder().decode(report.content) } };
  });
});
