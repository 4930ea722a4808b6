import { isDesktopHost, isNativeMobile, Platform } from '@/platform/platform';
import { randomUuid } from '../../random-id';
import { getEnvVar } from '../../settings';
import { getNativeDeviceId, getWebDeviceId } from './device-id';
import {
  DEFAULT_VERSION,
  getNativeDeviceDetail,
  getWebDeviceDetail,
  platformVersion,
  screenSize,
} from './device-info';
import { hasPrivacyConsentAccepted } from './privacy-consent';
import { parseOSFromUserAgent } from './user-agent';

/** Headers that identify installation, platform, system and version. */
interface DeviceHeaders {
  'X-Device-Id': string;
  'X-Platform': 'web' | 'native';
  'X-OS': string;
  'X-App-Version': string;
  'X-Device-Info': string;
}

const operatingSystem = (): string => {
  if (isNativeMobile()) return Platform.OS;
  return typeof navigator === 'undefined' ? 'unknown' : parseOSFromUserAgent(navigator.userAgent);
};

const headers = (id: string, version: string, info: object): DeviceHeaders => ({
  'X-Device-Id': id,
  'X-Platform': isNativeMobile() ? 'native' : 'web',
  'X-OS': operatingSystem(),
  'X-App-Version': getEnvVar(version) || DEFAULT_VERSION,
  'X-Device-Info': encodeURIComponent(JSON.stringify(info)),
});

let ephemeralId: string | undefined;
let cached: Promise<DeviceHeaders> | undefined;

/** Returns the headers for users who have not yet consented: a temporary id and a minimal description. */
async function getMinimalDeviceInfoHeaders(): Promise<DeviceHeaders> {
  ephemeralId ??= `pending-${randomUuid()}`;
  const native = isNativeMobile();
  const info = { os_version: native ? platformVersion() : 'Unknown', ...screenSize() };
  return headers(ephemeralId, native ? 'MOBILE_APP_VERSION' : 'WEB_APP_VERSION', info);
}

async function getDeviceInfoHeaders(): Promise<DeviceHeaders> {
  if (!hasPrivacyConsentAccepted()) return getMinimalDeviceInfoHeaders();
  if (isNativeMobile()) {
    return headers(await getNativeDeviceId(), 'MOBILE_APP_VERSION', await getNativeDeviceDetail());
  }
  const version = isDesktopHost() ? 'DESKTOP_APP_VERSION' : 'WEB_APP_VERSION';
  return headers(await getWebDeviceId(), version, await getWebDeviceDetail());
}

/**
 * Caches the headers as a promise, so that parallel requests send the same id even if it cannot be stored.
 */
export const getCachedDeviceInfoHeaders = (): Promise<DeviceHeaders> => (cached ??= getDeviceInfoHeaders());

export function clearDeviceInfoCache(): void {
  cached = undefined;
  ephemeralId = undefined;
}
