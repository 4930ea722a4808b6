import { expect, test } from 'vitest';
import type { RunNotification } from './schedule';
import {
  agentScheduleToUpdateRequest,
  EMPTY_SCHEDULE_FORM,
  formatTimeDisplay,
  getScheduleFrequencyFields,
  mergeScheduleFrequencyFields,
  normalizeScheduleNotifyEmail,
  parsePastedRecipients,
  syncNotifyOnComplete,
  validateScheduleForm,
} from './schedule-form';

const withChannels = (notification: Partial<RunNotification>, enabled = true) => ({
  ...EMPTY_SCHEDULE_FORM,
  enabled,
  notification: { ...EMPTY_SCHEDULE_FORM.notification, ...notification },
});

test.each<[string, Partial<RunNotification>, string[], boolean?]>([
  ['a disabled schedule needs no channel', {}, [], false],
  ['an enabled schedule needs a channel', {}, ['noChannel']],
  ['only mail and WeCom count as channels', { notify_dingtalk_enabled: true }, ['noChannel']],
  [
    'each channel needs its address',
    {
      notify_email_enabled: true,
      notify_email: ' , ',
      notify_wecom_enabled: true,
      notify_wecom_webhook_url: ' ',
    },
    ['email', 'wecom'],
  ],
  ['a mail recipient is enough', { notify_email_enabled: true, notify_email: 'a@x.cn' }, []],
])('%s', (_, channels, errors, enabled) => {
  const { isValid, fieldErrors, message } = validateScheduleForm(withChannels(channels, enabled));
  expect(Object.keys(fieldErrors)).toEqual(errors);
  expect(isValid).toBe(!errors.length);
  expect(message === null).toBe(isValid);
});

test('notifications on the phone count as a channel', () => {
  expect(validateScheduleForm(withChannels({}), { appPushEnabled: true }).isValid).toBe(true);
});

test.each([
  ['30 8 * * 1-5', [1, 2, 3, 4, 5], '0 10 * * 1,2,3,4,5'],
  ['30 8 * * 1,5-7', [1, 5, 6, 7], '0 10 * * 1,5,6,0'],
])(
  'shows the weekdays of "%s" and keeps them when only the time changes',
  (schedule_cron, weekdays, saved) => {
    expect(getScheduleFrequencyFields({ schedule_cron })).toEqual({
      frequency: 'weekly',
      time: '08:30',
      weekdays,
    });
    expect(mergeScheduleFrequencyFields({ schedule_cron }, { time: '10:00' })).toEqual({
      schedule_cron: saved,
    });
  },
);

test('sends the whole schedule with unchanged secrets, unique recipients and the derived notice setting', () => {
  const read = withChannels({
    notify_email: 'a@x.cn, b@x.cn,,a@x.cn',
    notify_email_enabled: true,
    notify_dingtalk_enabled: true,
    notify_wecom_secret: 'secret',
  });
  const form = agentScheduleToUpdateRequest({
    ...read,
    schedule_cron: ' 0 8 * * * ',
    extra: 1,
  } as typeof read);
  expect(form).toEqual({ ...read, schedule_cron: '0 8 * * *' });
  expect(normalizeScheduleNotifyEmail(form).notification.notify_email).toBe('a@x.cn,b@x.cn');
  expect(syncNotifyOnComplete(form).notify_on_complete).toBe(true);
  const silent = { ...form, notification: { ...form.notification, notify_email_enabled: false } };
  expect(syncNotifyOnComplete(silent).notify_on_complete).toBe(false);
});

test.each([
  ['00:30', '12:30 上午'],
  ['12:00', '12:00 下午'],
  ['13:05', '01:05 下午'],
  ['9', '09:00 上午'],
  ['abc', 'abc'],
])('shows %s as %s', (time, shown) => expect(formatTimeDisplay(time)).toBe(shown));

test.each([
  ['a@x.cn;b@x.cn', ['a@x.cn', 'b@x.cn']],
  ['a@x.cn b@x.cn, a@x.cn', ['a@x.cn', 'b@x.cn']],
  ['Vera Li <vera@x.cn>; "Jo, Sales" <jo@x.cn>', ['vera@x.cn', 'jo@x.cn']],
])('reads the recipients in %j', (written, recipients) =>
  expect(parsePastedRecipients(written)).toEqual(recipients),
);
