import { useRef, useState } from 'react';
import { apiCall, readBody, sendChange, type ApiResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { isNativeMobile } from '@/platform/platform';

/** The notifications that a user can turn off for his phones. All are on by default. */
export type PushPreference = 'agent_schedule_result_enabled';
type PushPreferences = Partial<Record<PushPreference, boolean>>;

const PATH = '/push/preferences';
export const getPushPreferences = async (): Promise<ApiResult<PushPreferences>> =>
  readBody(await apiCall<{ data?: PushPreferences }>(PATH), ({ data }) => data);
/** Settings that are not named stay as they are. */
export const updatePushPreferences = (preferences: PushPreferences): Promise<ApiResult> =>
  sendChange('PUT', PATH, preferences, 'repeatable');

/** Whether this is a phone that shows notifications about the results of automatic runs. */
export async function hasResultNotices(): Promise<boolean> {
  if (!isNativeMobile()) return false;
  const response = await getPushPreferences();
  return response.error !== undefined || (response.data.agent_schedule_result_enabled ?? true);
}

/** One of these settings as the state of a switch. Loads it only if `isActive`. */
export function usePushPreference(name: PushPreference, isActive = true) {
  const reading = useReading(isActive ? ['push preferences'] : null, getPushPreferences, {
    discardOnClose: true,
  });
  const [chosen, setChosen] = useState<boolean | null>(null);
  const [saving, setSaving] = useState(false);
  const isSaving = useRef(false);
  const stored = reading.state === 'data' && (reading.data[name] ?? true);
  const enabled = chosen ?? stored;

  /** Saves the setting; returns false and resets the switch after a failure. */
  async function save(isOn: boolean): Promise<boolean> {
    if (isSaving.current) return false;
    isSaving.current = true;
    setSaving(true);
    setChosen(isOn);
    const { error } = await updatePushPreferences({ [name]: isOn });
    isSaving.current = false;
    setSaving(false);
    if (error === undefined) return true;
    setChosen(!isOn);
    showGlobalToast('设置保存失败', 'error');
    return false;
  }
  return { reading, enabled, saving, save };
}
