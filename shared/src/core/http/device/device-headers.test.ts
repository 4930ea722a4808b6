import { afterEach, expect, it, vi } from 'vitest';
import { Platform } from '@/platform/platform';
import { setNativeServices } from '@/platform/native-services';
import { clearDeviceInfoCache, getCachedDeviceInfoHeaders } from './device-headers';
import { clearPrivacyConsent, setPrivacyConsentAccepted } from './privacy-consent';
import { parseBrowser, parseOSFromUserAgent, parseOSVersion } from './user-agent';

afterEach(() => {
  Platform.OS = 'web';
  setNativeServices({});
  clearDeviceInfoCache();
  vi.restoreAllMocks();
});

it.each([
  ['Mozilla (Windows NT 10.0; Win64) Chrome/1 Safari/1 Edg/1', 'windows', '10', 'Edge'],
  ['Mozilla (Macintosh; Intel Mac OS X 10_15_7) Chrome/1 Safari/1', 'mac', '10.15.7', 'Chrome'],
  ['Mozilla (Macintosh; Intel Mac OS X 14_5) Safari/1', 'mac', 'Unknown', 'Safari'],
  ['Mozilla (X11; Linux x86_64) Firefox/1', 'linux', 'Unknown', 'Firefox'],
])('reads %s', (agent, system, version, browser) =>
  expect([parseOSFromUserAgent(agent), parseOSVersion(agent), parseBrowser(agent)]).toEqual([
    system,
    version,
    browser,
  ]),
);

const readId = async () => {
  clearDeviceInfoCache();
  return (await getCachedDeviceInfoHeaders())['X-Device-Id'];
};
it('stores one id and replaces a damaged one', async () => {
  const first = await readId();
  expect(await readId()).toBe(first);
  localStorage.setItem('@sable-wren/device-id', '坏\n');
  expect(await readId()).toMatch(/^[0-9a-f-]{36}$/);
});

it('without storage, all requests of a page share a temporary id', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
    throw new Error('denied');
  });
  const [one, other] = await Promise.all([getCachedDeviceInfoHeaders(), getCachedDeviceInfoHeaders()]);
  expect(one['X-Device-Id']).toMatch(/^temp-/);
  expect(one).toEqual(other);
});

it('a phone sends its id only after consent', async () => {
  Platform.OS = 'android';
  await clearPrivacyConsent();
  setNativeServices({ device: { uniqueId: async () => 'phone-1', brand: async () => '华为' } });
  const before = await getCachedDeviceInfoHeaders();
  expect(before['X-Device-Id']).toMatch(/^pending-/);
  expect(decodeURIComponent(before['X-Device-Info'])).not.toContain('华为');
  await setPrivacyConsentAccepted();
  clearDeviceInfoCache();
  expect(await getCachedDeviceInfoHeaders()).toMatchObject({
    'X-Device-Id': 'phone-1',
    'X-Platform': 'native',
  });
});
