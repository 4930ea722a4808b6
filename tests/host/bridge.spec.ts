import { expect, test } from './host';

test('the page sees the bridge, its listed channels and nothing behind it', async ({ host: { page } }) => {
  expect(
    await page.evaluate(async () => {
      const bridge = window.hostBridge;
      const refused = await bridge
        ?.invoke('no-such-channel' as 'window-close')
        .catch((error: Error) => error.message);
      return [
        typeof window.require,
        typeof window.process,
        bridge?.isDevelopment,
        refused,
        navigator.userAgent.includes('Electron/'),
      ];
    }),
  ).toEqual(['undefined', 'undefined', false, 'The host has no channel "no-such-channel".', true]);
});
