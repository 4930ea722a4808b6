import { mayManage } from '../account/seed';
import type { Call } from '../core/call';
import { found, newestBy } from '../core/resource';
import { routes } from '../core/router';
import { agents } from './seed';

const POOL_TIER = { limit: 200, label: '高级版' };

/** The caller's own agents, and for an administrator those of the whole organisation. */
const visible = (call: Call) =>
  call.world.get(agents).filter((agent) => mayManage(call.world, call.me, agent.user_id));

export default routes((on) => {
  on.get('/agents', (call) => {
    const type = call.query.get('agent_type');
    const listed = visible(call).filter((agent) => !type || agent.agent_type === type);
    return { data: listed.toSorted(newestBy('created_at')), pool_tier: POOL_TIER };
  });
  on.get('/agents/:id', (call) => ({ data: found(visible(call), call.params['id'], '智能体不存在') }));
});
