import { useEffect, useRef, useState } from 'react';
import {
  isNotificationPermissionGranted,
  openAppNotificationSettings,
  registerDevicePushTokenIfPossible,
} from '@/platform/notifications';
import { isNativeMobile } from '@/platform/platform';
import { useStableFunctions } from '@/platform/stable';
import { useResultNotices } from '../../calls/use-result-notices';

/**
 * The same choice beside a schedule: turning it on also leads to the phone's leave. Elsewhere there is nothing to set.
 */
export function useAgentSchedulePushPreference() {
  const [isPhone] = useState(isNativeMobile);
  const { save, ...notices } = useResultNotices(isPhone);
  /** The user is in the phone's settings, to permit notices. */
  const awaitsPermission = useRef(false);

  const steady = useStableFunctions({
    async save(wanted: boolean) {
      if ((await save(wanted)) && wanted) await registerDevicePushTokenIfPossible();
    },
  });
  useEffect(() => {
    if (!isPhone) return;
    const returned = async () => {
      if (document.hidden || !awaitsPermission.current || !(await isNotificationPermissionGranted())) return;
      awaitsPermission.current = false;
      await steady.save(true);
    };
    const listener = () => void returned();
    document.addEventListener('visibilitychange', listener);
    return () => document.removeEventListener('visibilitychange', listener);
  }, [isPhone, steady]);

  async function change(wanted: boolean): Promise<void> {
    if (!isPhone || notices.loading || notices.saving) return;
    awaitsPermission.current = wanted && !(await isNotificationPermissionGranted());
    if (awaitsPermission.current) await openAppNotificationSettings();
    else await steady.save(wanted);
  }
  return { ...notices, setEnabled: (wanted: boolean) => void change(wanted) };
}
