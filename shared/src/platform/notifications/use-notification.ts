import { useCallback, useState } from 'react';
import {
  detectNotificationSupport,
  notifiesThroughHost,
  pageOffersNotifications,
  readPermission,
  requestBrowserNotificationPermission,
} from './permission';
import { showBrowserNotification, type SystemNotificationRequest } from './show-notification';

/** System notifications with their current permission. */
export function useNotification() {
  const [isSupported] = useState(detectNotificationSupport);
  const [permission, setPermission] = useState(() => readPermission(isSupported));

  const requestPermission = useCallback(async () => {
    const result = await requestBrowserNotificationPermission();
    setPermission(result);
    return result;
  }, []);
  const notify = useCallback(async (request: SystemNotificationRequest) => {
    const shown = await showBrowserNotification(request);
    if (!notifiesThroughHost() && pageOffersNotifications()) setPermission(Notification.permission);
    else if (shown) setPermission('granted');
    return shown;
  }, []);

  return { permission, isSupported, requestPermission, notify };
}
