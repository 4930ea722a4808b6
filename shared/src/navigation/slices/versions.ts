import { getEnvVar } from '@/core/settings';
import { isDesktopHost, Platform } from '@/platform/platform';
import { compareVersions } from '@/platform/compare-versions';
import { listVersions } from '../api';
import type { VersionsSlice } from '../navigation-state';
import type { CreateSlice } from '../slice';

/** Returns the installed application; the web site has none. */
function getInstalledApp() {
  if (isDesktopHost()) return { platform: 'Desktop', version: 'DESKTOP_APP_VERSION' } as const;
  if (Platform.OS === 'ios') return { platform: 'IOS', version: 'MOBILE_APP_VERSION' } as const;
  return Platform.OS === 'android'
    ? ({ platform: 'Android', version: 'MOBILE_APP_VERSION' } as const)
    : undefined;
}

/** The released versions of the installed application. */
export const createVersionSlice: CreateSlice<VersionsSlice> = ({ set }) => ({
  versionList: [],
  hasNewVersion: false,

  async refreshVersions() {
    const application = getInstalledApp();
    if (!application) return true;
    const response = await listVersions(application.platform);
    if (response.error !== undefined) {
      // There is no release yet.
      if (response.status === 404) return true;
      console.error('Failed to fetch latest app versions:', response.error);
      return false;
    }
    const versionList = response.data.items.toSorted((one, other) => (other.id ?? 0) - (one.id ?? 0));
    const newest = versionList[0]?.version ?? '';
    set({ versionList, hasNewVersion: compareVersions(newest, getEnvVar(application.version, '')) > 0 });
    return true;
  },
});
