import { isDesktopHost, Platform } from '@/platform/platform';
import { nativeServices, type NativeDeviceFacts } from '@/platform/native-services';
import { getEnvVar } from '../../settings';
import { parseBrowser, parseOSVersion } from './user-agent';

/** The device description sent with every request, in this order of fields. */
export interface DeviceInfo {
  brand: string;
  model: string;
  os_version: string;
  build_number: string;
  timezone: string;
  is_emulator: boolean;
  screen_width: number;
  screen_height: number;
  user_agent?: string;
}

const UNKNOWN = 'Unknown';
export const DEFAULT_VERSION = '1.0.0';

export const screenSize = () => ({
  screen_width: typeof window === 'undefined' ? 0 : window.innerWidth,
  screen_height: typeof window === 'undefined' ? 0 : window.innerHeight,
});
const systemTimezone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;
export const platformVersion = (): string => Platform.Version ?? UNKNOWN;

export async function getWebDeviceDetail(): Promise<DeviceInfo> {
  const { userAgent } = navigator;
  const inHost = isDesktopHost();
  return {
    brand: inHost ? 'Electron' : 'Browser',
    model: inHost ? 'Desktop' : parseBrowser(userAgent),
    os_version: parseOSVersion(userAgent),
    build_number: getEnvVar('DESKTOP_APP_VERSION') || getEnvVar('WEB_APP_VERSION') || DEFAULT_VERSION,
    timezone: systemTimezone(),
    is_emulator: false,
    ...screenSize(),
    user_agent: userAgent,
  };
}

export async function getNativeDeviceDetail(): Promise<DeviceInfo> {
  const info: DeviceInfo = {
    brand: UNKNOWN,
    model: UNKNOWN,
    os_version: platformVersion(),
    build_number: getEnvVar('MOBILE_APP_VERSION') || DEFAULT_VERSION,
    timezone: systemTimezone(),
    is_emulator: false,
    ...screenSize(),
  };
  const facts: NativeDeviceFacts = nativeServices().device ?? {};
  try {
    info.brand = (await facts.brand?.()) ?? info.brand;
    info.model = (await facts.model?.()) ?? info.model;
    info.os_version = (await facts.systemVersion?.()) ?? info.os_version;
    info.build_number = (await facts.buildNumber?.()) ?? info.build_number;
    info.timezone = (await facts.timezone?.()) ?? info.timezone;
    info.is_emulator = (await facts.isEmulator?.()) ?? info.is_emulator;
  } catch (error) {
    console.warn('[DeviceInfo] Failed to get detailed device info:', error);
  }
  return info;
}
