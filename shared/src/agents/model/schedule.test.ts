import { expect, test } from 'vitest';
import { parsePastedRecipients } from './recipients';
import { EMPTY_SCHEDULE_FORM, agentScheduleToUpdateRequest, type RunNotification } from './schedule';
import { validateScheduleForm } from './schedule-validation';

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

test('prepares a stored schedule for saving: secrets unchanged, recipients unique, unknown fields removed', () => {
  const read = withChannels({
    notify_email: 'a@x.cn, b@x.cn,,a@x.cn',
    notify_email_enabled: true,
    notify_wecom_secret: 'secret',
  });
  const stored = { ...read, schedule_cron: ' 0 8 * * * ', extra: 1 };
  const notification = { ...read.notification, notify_email: 'a@x.cn,b@x.cn' };
  expect(agentScheduleToUpdateRequest(stored)).toEqual({ ...read, schedule_cron: '0 8 * * *', notification });
});

test.each([
  ['a@x.cn;b@x.cn', ['a@x.cn', 'b@x.cn']],
  ['a@x.cn b@x.cn, a@x.cn', ['a@x.cn', 'b@x.cn']],
  ['a@x.cn、b@x.cn', ['a@x.cn', 'b@x.cn']],
  ['Vera Li <vera@x.cn>; "Jo, Sales" <jo@x.cn>', ['vera@x.cn', 'jo@x.cn']],
])('reads the recipients in %j', (written, recipients) =>
  expect(parsePastedRecipients(written)).toEqual(recipients),
);
