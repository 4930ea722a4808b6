import { newestBy } from '../core/resource';
import { routes } from '../core/router';
import { scheduleRoutes } from './schedule';
import { agentOf, visible } from './visible';

const POOL_TIER = { limit: 200, label: '高级版' };

export default routes((on) => {
  on.get('/agents', (call) => {
    const type = call.query.get('agent_type');
    const listed = visible(call).filter((agent) => !type || agent.agent_type === type);
    return { data: listed.toSorted(newestBy('created_at')), pool_tier: POOL_TIER };
  });
  on.get('/agents/:id', (call) => ({ data: agentOf(call) }));
  scheduleRoutes(on);
});
