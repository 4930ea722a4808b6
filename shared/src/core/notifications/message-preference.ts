import { useCallback } from 'react';
import { getGlobalStorageManager, useStorage } from '@/core/storage';
import { detectNotificationSupport, requestBrowserNotificationPermission } from '@/platform/notifications';
import { STORAGE_KEYS } from '@/platform/storage-keys';
import { Toast } from '@/platform/toast';

const KEY = STORAGE_KEYS.APP.MESSAGE_NOTIFICATION_ENABLED;

/** Whether to show system notifications for new messages. On by default. */
export async function isMessageNotificationEnabled(): Promise<boolean> {
  try {
    const stored = await getGlobalStorageManager().get(KEY);
    return stored === null || Boolean(stored);
  } catch {
    return true;
  }
}

const warn = (text1: string): void => Toast.show({ type: 'warning', text1 });

/** The same preference with a function to switch it. */
export function useMessageNotificationPreference() {
  const { value, setValue } = useStorage<boolean>(KEY, { defaultValue: true });
  const enabled = value !== false;

  const toggle = useCallback(async () => {
    // The storage hook logs the error, and the switch keeps its position.
    const save = (next: boolean) => setValue(next).catch(() => warn('设置未保存，请稍后重试'));
    if (enabled) return save(false);
    if (!detectNotificationSupport()) return warn('当前环境不支持系统通知');
    const permission = await requestBrowserNotificationPermission();
    if (permission !== 'granted') warn('请在浏览器设置中允许通知权限后再开启');
    return save(permission === 'granted');
  }, [enabled, setValue]);

  return { enabled, toggle };
}
