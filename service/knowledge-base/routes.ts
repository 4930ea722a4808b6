import { accountOf } from '../account/seed';
import { routes } from '../core/router';

export default routes((on) => {
  on.get('/kb/build-gift', (call) => ({
    data: {
      enabled: true,
      granted: false,
      is_enterprise: accountOf(call.world, call.me).org_status === 'active',
      has_kb: false,
    },
  }));
  on.get('/kb/overview', () => ({
    data: {
      onboarding: 'none',
      binding: null,
      kb: null,
      latestTask: null,
      nav: [],
      stats: {},
      deliverables: [],
    },
  }));
});
