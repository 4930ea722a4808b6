import { expect, test } from 'vitest';
import { withoutSecrets } from './without-secrets';

test('removes webhook addresses and keys at any depth and turns their channel off', () => {
  const notification = {
    notify_email: 'lin@lanche.example',
    notify_wecom_enabled: true,
    notify_wecom_webhook_url: 'https://robot.example',
  };
  expect(
    withoutSecrets({ schedule: { notification: { ...notification, notify_wecom_secret: 'k' } } }),
  ).toEqual({
    schedule: { notification: { notify_email: 'lin@lanche.example', notify_wecom_enabled: false } },
  });
});
