import { useEffect, useRef, useState } from 'react';
import { getPushPreferences, updatePushPreferences } from '@/core/http/account-calls';
import { showGlobalToast } from '@/design/theme';

/** Whether a phone tells its user what automatic runs have found: it does until the service says otherwise. */
export async function hasResultNotices(): Promise<boolean> {
  const answer = await getPushPreferences();
  return answer.error !== undefined || (answer.data.agent_schedule_result_enabled ?? true);
}

/** The same as a switch. */
export function useResultNotices(isAsked = true) {
  const [enabled, show] = useState(isAsked);
  const [loading, setLoading] = useState(isAsked);
  const [saving, setSaving] = useState(false);
  const isSaving = useRef(false);

  useEffect(() => {
    if (!isAsked) return;
    let isGone = false;
    void hasResultNotices().then((isOn) => {
      if (isGone) return;
      show(isOn);
      setLoading(false);
    });
    return () => {
      isGone = true;
    };
  }, [isAsked]);

  /** Gives false when it was not saved: then the switch has gone back. */
  async function save(wanted: boolean): Promise<boolean> {
    if (isSaving.current) return false;
    isSaving.current = true;
    setSaving(true);
    show(wanted);
    const { error } = await updatePushPreferences({ agent_schedule_result_enabled: wanted });
    isSaving.current = false;
    setSaving(false);
    if (error === undefined) return true;
    show(!wanted);
    showGlobalToast('设置保存失败', 'error');
    return false;
  }
  return { enabled, loading, saving, save };
}
