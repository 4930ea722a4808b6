import { getEnvVar } from '@/core/settings';

type DesktopPlatform = 'windows' | 'mac-apple' | 'mac-intel';

/** The user agent contains "Intel" on every Mac, so the name of the graphics processor is checked. */
function hasAppleSilicon(): boolean {
  try {
    const context = document.createElement('canvas').getContext('webgl');
    const extension = context?.getExtension('WEBGL_debug_renderer_info');
    const renderer =
      extension && (context?.getParameter(extension.UNMASKED_RENDERER_WEBGL) as string | undefined);
    return /Apple (?:M\d|GPU)/.test(renderer ?? '');
  } catch {
    return false;
  }
}

function getDesktopPlatform(): DesktopPlatform {
  if (typeof navigator === 'undefined' || !/Macintosh|Mac OS X/i.test(navigator.userAgent)) return 'windows';
  return hasAppleSilicon() ? 'mac-apple' : 'mac-intel';
}

const SETTINGS: Record<DesktopPlatform, string> = {
  windows: 'DESKTOP_WINDOWS_DOWNLOAD_URL',
  'mac-apple': 'DESKTOP_MAC_APPLE_DOWNLOAD_URL',
  'mac-intel': 'DESKTOP_MAC_INTEL_DOWNLOAD_URL',
};

/** Opens the download of the installer for this computer in the browser. */
export function openInstallerDownload(): void {
  const address = getEnvVar(SETTINGS[getDesktopPlatform()]);
  if (address) window.open(address, '_blank', 'noopener');
}
