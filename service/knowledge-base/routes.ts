import { accountOf } from '../account/seed';
import { routes } from '../core/router';
import { knowledgeBases } from './seed';

export default routes((on) => {
  on.get('/kb/build-gift', (call) => ({
    data: {
      enabled: true,
      granted: false,
      is_enterprise: accountOf(call.world, call.me).org_status === 'active',
      has_kb: call.me in call.world.get(knowledgeBases),
    },
  }));
  on.get('/kb/overview', (call) => ({
    data: {
      onboarding: call.me in call.world.get(knowledgeBases) ? 'ready' : 'none',
      binding: null,
      kb: null,
      latestTask: call.world.get(knowledgeBases)[call.me]?.latestTask ?? null,
      nav: [],
      stats: {},
      deliverables: [],
    },
  }));
});
