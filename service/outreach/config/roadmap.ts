import { defineData, HttpError, routes, type Call } from '../../core';

/** Channels in development, with the users who voted for them. */
const roadmap = defineData('outreach-roadmap', () => [
  { channel: 'linkedin', progress_percent: 82, urge_count: 1264, urged_by: [] as string[] },
  { channel: 'whatsapp', progress_percent: 46, urge_count: 2031, urged_by: [] as string[] },
  { channel: 'facebook', progress_percent: 20, urge_count: 318, urged_by: [] as string[] },
  { channel: 'instagram', progress_percent: 12, urge_count: 207, urged_by: [] as string[] },
]);

function urge(call: Call) {
  const entry = call.world.get(roadmap).find(({ channel }) => channel === call.text('channel'));
  if (!entry) throw new HttpError(400, '该渠道暂不支持催更');
  const already_urged = entry.urged_by.includes(call.me);
  if (!already_urged) {
    entry.urged_by.push(call.me);
    entry.urge_count += 1;
  }
  const { channel, progress_percent, urge_count } = entry;
  return { data: { channel, progress_percent, urge_count, rank: urge_count, already_urged } };
}

export default routes((on) => {
  on.get('/outreach/channel-roadmap', (call) => ({
    data: {
      channels: call.world
        .get(roadmap)
        .map(({ urged_by, ...entry }) => ({ ...entry, urged: urged_by.includes(call.me) })),
    },
  }));
  on.post('/outreach/channel-roadmap/urge', urge);
});
