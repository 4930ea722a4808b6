import { useEffect, useRef, useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import {
  isNotificationPermissionGranted,
  openAppNotificationSettings,
  registerDevicePushTokenIfPossible,
} from '@/platform/notifications';
import { isNativeMobile } from '@/platform/platform';
import { getPushPreferences, updatePushPreferences } from '../../calls/push-preferences';

/** Whether a phone tells its user what automatic runs have found. Elsewhere there is nothing to set. */
export function useAgentSchedulePushPreference() {
  const [isPhone] = useState(isNativeMobile);
  const [enabled, show] = useState(false);
  const [loading, setLoading] = useState(isPhone);
  const [saving, setSaving] = useState(false);
  const isSaving = useRef(false);
  /** The user is in the phone's settings, to permit notices. */
  const awaitsPermission = useRef(false);

  useEffect(() => {
    if (!isPhone) return;
    let isGone = false;
    void getPushPreferences().then((preferences) => {
      if (isGone) return;
      show(preferences?.agent_schedule_result_enabled ?? true);
      setLoading(false);
    });
    const returned = async () => {
      if (document.hidden || !awaitsPermission.current || !(await isNotificationPermissionGranted())) return;
      awaitsPermission.current = false;
      await save(true, false);
    };
    const listener = () => void returned();
    document.addEventListener('visibilitychange', listener);
    return () => {
      isGone = true;
      document.removeEventListener('visibilitychange', listener);
    };
  }, [isPhone]);

  async function save(wanted: boolean, before: boolean): Promise<void> {
    if (isSaving.current) return;
    isSaving.current = true;
    setSaving(true);
    show(wanted);
    const { error } = await updatePushPreferences({ agent_schedule_result_enabled: wanted });
    isSaving.current = false;
    setSaving(false);
    if (error !== undefined) {
      show(before);
      showGlobalToast('设置保存失败', 'error');
    } else if (wanted) await registerDevicePushTokenIfPossible();
  }

  async function change(wanted: boolean): Promise<void> {
    if (!isPhone || loading || isSaving.current) return;
    awaitsPermission.current = wanted && !(await isNotificationPermissionGranted());
    if (awaitsPermission.current) await openAppNotificationSettings();
    else await save(wanted, enabled);
  }
  return { enabled, loading, saving, setEnabled: (wanted: boolean) => void change(wanted) };
}
