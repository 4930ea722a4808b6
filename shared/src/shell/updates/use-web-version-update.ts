import { useCallback, useEffect, useState } from 'react';
import { apiCall } from '@/core/http';
import { getEnvVar } from '@/core/settings';
import { isPureWeb } from '@/platform/platform';
import {
  readDismissedVersion,
  readWebVersionItems,
  reloadWebPage,
  selectNewerWebVersion,
  writeDismissedVersion,
  type WebVersionItem,
} from './web-version';

const WEB_APP_VERSION_PLATFORM = 'Web';
export const WEB_VERSION_POLL_INTERVAL_MS = 10 * 60 * 1000;

/** Polls for newer web clients, as a page may stay open for days. The desktop client has its own updates. */
export function useWebVersionUpdate() {
  const [update, setUpdate] = useState<WebVersionItem | null>(null);

  useEffect(() => {
    if (!isPureWeb()) return;
    let watching = true;
    const check = async () => {
      const query = { platform: WEB_APP_VERSION_PLATFORM, page: 1, page_size: 100 };
      const { status, data } = await apiCall('/app-version', { isPublic: true }, query);
      if (!watching) return;
      if (status === 404) setUpdate(null);
      if (status !== 200) return;
      const currentVersion = getEnvVar('WEB_APP_VERSION', '');
      setUpdate(selectNewerWebVersion(currentVersion, readWebVersionItems(data), readDismissedVersion()));
    };
    void check();
    const timer = setInterval(() => void check(), WEB_VERSION_POLL_INTERVAL_MS);
    return () => {
      watching = false;
      clearInterval(timer);
    };
  }, []);

  const dismiss = useCallback(() => {
    if (update) writeDismissedVersion(update.version);
    setUpdate(null);
  }, [update]);

  return { update, dismiss, refresh: reloadWebPage };
}
