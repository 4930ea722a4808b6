import { useRef, useState } from 'react';
import { apiCall, readBody, sendChange, type ApiResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { isNativeMobile } from '@/platform/platform';

interface PushPreferences {
  agent_schedule_result_enabled?: boolean;
}
const PATH = '/push/preferences';
export const getPushPreferences = async (): Promise<ApiResult<PushPreferences>> =>
  readBody(await apiCall<{ data?: PushPreferences }>(PATH), ({ data }) => data);
export const updatePushPreferences = (preferences: PushPreferences): Promise<ApiResult> =>
  sendChange('PUT', PATH, preferences, 'repeatable');

/** Whether this is a phone that shows notifications about the results of automatic runs; on by default. */
export async function hasResultNotices(): Promise<boolean> {
  if (!isNativeMobile()) return false;
  const response = await getPushPreferences();
  return response.error !== undefined || (response.data.agent_schedule_result_enabled ?? true);
}

/** The same setting as the state of a switch. Loads it only if `isActive`. */
export function useResultNotices(isActive = true) {
  const reading = useReading(isActive ? ['result notices'] : null, getPushPreferences, {
    discardOnClose: true,
  });
  const [chosen, setChosen] = useState<boolean | null>(null);
  const [saving, setSaving] = useState(false);
  const isSaving = useRef(false);
  const stored = reading.state === 'data' && (reading.data.agent_schedule_result_enabled ?? true);
  const enabled = chosen ?? stored;

  /** Saves the setting; returns false and resets the switch after a failure. */
  async function save(isOn: boolean): Promise<boolean> {
    if (isSaving.current) return false;
    isSaving.current = true;
    setSaving(true);
    setChosen(isOn);
    const { error } = await updatePushPreferences({ agent_schedule_result_enabled: isOn });
    isSaving.current = false;
    setSaving(false);
    if (error === undefined) return true;
    setChosen(!isOn);
    showGlobalToast('设置保存失败', 'error');
    return false;
  }
  return { reading, enabled, saving, save };
}
