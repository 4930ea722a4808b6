import { expect, test } from 'vitest';
import { SILENT_NOTIFICATION } from '@/agents/model/schedule';
import { buildDefaultOutreachForm } from './default-form';
import { agentScheduleToOutreachSettings, buildOutreachScheduleUpdate } from './schedule-settings';

test('disables mail notifications without an address, and keeps the secrets of other channels', () => {
  const notification = {
    ...SILENT_NOTIFICATION,
    notify_email_enabled: true,
    notify_email: ' ',
    notify_feishu_enabled: true,
    notify_feishu_secret: 's',
  };
  const update = buildOutreachScheduleUpdate(buildDefaultOutreachForm(), { notification });
  expect(update).toMatchObject({
    schedule_cron: '0 9 * * 1-5',
    timezone: 'Asia/Shanghai',
    notify_on_complete: false,
    notification: { notify_email_enabled: false, notify_email: null, notify_feishu_secret: 's' },
  });
  expect(agentScheduleToOutreachSettings(update).notification).toEqual(update.notification);
});
