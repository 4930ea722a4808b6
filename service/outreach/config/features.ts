import { defineData, routes } from '../../core';

/** Feature flags of all users. `POST <world>/standin/features` changes them, for example to see the older form of an assistant. */
const features = defineData('outreach-features', () => ({
  kill_switch: false,
  flags: { workbench: true, dashboard_v2: true, email_records: true, form_v2: true, quick_start: true },
}));

export default routes((on) => {
  on.get('/outreach/features', ({ world }) => ({ data: world.get(features) }));
  on.root.open.post('/standin/features', (call) => {
    const { flags } = call.world.get(features);
    for (const name of Object.keys(flags) as (keyof typeof flags)[])
      if (name in call.body) flags[name] = call.flag(name);
    return { flags };
  });
});
