import { getEnvVar } from '@/core/settings';
import { isDesktopHost } from '@/platform/platform';
import { compareVersions } from '@/platform/compare-versions';
import { listDesktopVersions } from '../api';
import type { Slice } from '../slice';

/** The released versions of the desktop application. */
export const createVersionSlice: Slice<'versionList' | 'hasNewVersion' | 'refreshVersions'> = ({ set }) => ({
  versionList: [],
  hasNewVersion: false,

  async refreshVersions() {
    if (!isDesktopHost()) return;
    const answer = await listDesktopVersions();
    if (answer.error !== undefined) {
      // 404: nothing has been released yet.
      if (answer.status !== 404) console.error('Failed to fetch latest app versions:', answer.error);
      return;
    }
    const versionList = answer.data.items.toSorted((one, other) => other.id - one.id);
    const newest = versionList[0]?.version ?? '';
    set({ versionList, hasNewVersion: compareVersions(newest, getEnvVar('DESKTOP_APP_VERSION', '')) > 0 });
  },
});
