import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  isNotificationPermissionGranted,
  openAppNotificationSettings,
  registerDevicePushTokenIfPossible,
} from '@/platform/notifications';
import { isNativeMobile } from '@/platform/platform';
import { usePushPreference } from '../../calls/push-preferences';

/** The phone's notification switch in the schedule form. Turning it on also asks for the phone's permission. */
export function useAgentSchedulePushPreference() {
  const [isPhone] = useState(isNativeMobile);
  const { save: saveSwitch, ...notices } = usePushPreference('agent_schedule_result_enabled', isPhone);
  /** The user was sent to the phone's settings to allow notifications. */
  const awaitsPermission = useRef(false);

  async function save(isOn: boolean): Promise<void> {
    if ((await saveSwitch(isOn)) && isOn) await registerDevicePushTokenIfPossible();
  }
  const turnOnIfAllowed = useEffectEvent(async () => {
    if (document.hidden || !awaitsPermission.current || !(await isNotificationPermissionGranted())) return;
    awaitsPermission.current = false;
    await save(true);
  });
  useEffect(() => {
    if (!isPhone) return;
    const listener = () => void turnOnIfAllowed();
    document.addEventListener('visibilitychange', listener);
    return () => document.removeEventListener('visibilitychange', listener);
  }, [isPhone]);

  async function change(isOn: boolean): Promise<void> {
    if (!isPhone || notices.reading.state !== 'data' || notices.saving) return;
    awaitsPermission.current = isOn && !(await isNotificationPermissionGranted());
    if (awaitsPermission.current) await openAppNotificationSettings();
    else await save(isOn);
  }
  return { ...notices, setEnabled: (isOn: boolean) => void change(isOn) };
}
export type AgentSchedulePush = ReturnType<typeof useAgentSchedulePushPreference>;
