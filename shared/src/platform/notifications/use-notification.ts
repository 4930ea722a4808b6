import { useCallback, useState } from 'react';
import {
  detectNotificationSupport,
  notifiesThroughHost,
  pageOffersNotifications,
  readPermission,
  requestBrowserNotificationPermission,
} from './permission';
import { showBrowserNotification, type SystemNotificationRequest } from './show-notification';

/** System notifications for a screen, with the permission as it stands. */
export function useNotification() {
  const [isSupported] = useState(detectNotificationSupport);
  const [permission, setPermission] = useState(() => readPermission(isSupported));

  const requestPermission = useCallback(async () => {
    const answer = await requestBrowserNotificationPermission();
    setPermission(answer);
    return answer;
  }, []);
  const notify = useCallback(async (request: SystemNotificationRequest) => {
    const shown = await showBrowserNotification(request);
    if (!notifiesThroughHost() && pageOffersNotifications()) setPermission(Notification.permission);
    else if (shown) setPermission('granted');
    return shown;
  }, []);

  return { permission, isSupported, requestPermission, notify };
}
