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

const operatingSystem = (): string =>
  isNativeMobile() ? Platform.OS : parseOSFromUserAgent(navigator.userAgent);

const headers = (id: string, versionSetting: string, info: object): DeviceHeaders => ({
  'X-Device-Id': id,
  // The desktop client counts as "web"; "native" are the phone apps.
  'X-Platform': isNativeMobile() ? 'native' : 'web',
  'X-OS': operatingSystem(),
  'X-App-Version': getEnvVar(versionSetting) || DEFAULT_VERSION,
  'X-Device-Info': encodeURIComponent(JSON.stringify(info)),
});

let ephemeralId: string | undefined;
let cached: Promise<DeviceHeaders> | undefined;

/**
 * Returns the headers of phones whose user has not yet consented to the privacy terms: a temporary id and a minimal
 * description.
 */
function getMinimalDeviceInfoHeaders(): DeviceHeaders {
  ephemeralId ??= `pending-${randomUuid()}`;
  return headers(ephemeralId, 'MOBILE_APP_VERSION', { os_version: platformVersion(), ...screenSize() });
}

async function getDeviceInfoHeaders(): Promise<DeviceHeaders> {
  if (!hasPrivacyConsentAccepted()) return getMinimalDeviceInfoHeaders();
  if (isNativeMobile()) {
    return headers(await getNativeDeviceId(), 'MOBILE_APP_VERSION', await getNativeDeviceDetail());
  }
  const versionSetting = isDesktopHost() ? 'DESKTOP_APP_VERSION' : 'WEB_APP_VERSION';
  return headers(await getWebDeviceId(), versionSetting, await getWebDeviceDetail());
}

/**
 * Caches the headers as a promise, so that parallel requests send the same id even if it cannot be stored.
 */
export const getCachedDeviceInfoHeaders = (): Promise<DeviceHeaders> => (cached ??= getDeviceInfoHeaders());

/** Must be called when the user consents, as the complete headers may only be sent from then on. */
export function clearDeviceInfoCache(): void {
  cached = undefined;
  ephemeralId = undefined;
}
