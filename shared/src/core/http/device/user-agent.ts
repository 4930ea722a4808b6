/** The operating system, read from the user agent. */
type OperatingSystem = 'windows' | 'mac' | 'linux' | 'unknown';

export function parseOSFromUserAgent(userAgent: string): OperatingSystem {
  if (userAgent.includes('Windows')) return 'windows';
  if (userAgent.includes('Mac OS X') || userAgent.includes('Macintosh')) return 'mac';
  return userAgent.includes('Linux') ? 'linux' : 'unknown';
}

const WINDOWS_VERSIONS = { '10.0': '10', '6.3': '8.1', '6.2': '8', '6.1': '7' };

export function parseOSVersion(userAgent: string): string {
  for (const [kernel, version] of Object.entries(WINDOWS_VERSIONS)) {
    if (userAgent.includes(`Windows NT ${kernel}`)) return version;
  }
  const mac = /Mac OS X (\d+[._]\d+[._]\d+)/.exec(userAgent)?.[1];
  return mac?.replaceAll('_', '.') ?? 'Unknown';
}

/** In this order, because Edge also names Chrome, and both name Safari. */
const BROWSERS = { Edg: 'Edge', Chrome: 'Chrome', Safari: 'Safari', Firefox: 'Firefox' };

export const parseBrowser = (userAgent: string): string =>
  Object.entries(BROWSERS).find(([mark]) => userAgent.includes(mark))?.[1] ?? 'Unknown';
