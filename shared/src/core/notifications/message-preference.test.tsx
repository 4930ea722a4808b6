import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { isMessageNotificationEnabled, useMessageNotificationPreference } from './message-preference';

it('is on by default, and stays off when the browser denies permission', async () => {
  const requestPermission = vi.fn<() => Promise<string>>().mockResolvedValue('denied');
  const page = Object.assign(function Notification() {}, { permission: 'default', requestPermission });
  const { result } = renderHook(useMessageNotificationPreference);
  const toggle = () => act(() => Promise.resolve(result.current.toggle()));
  expect([result.current.enabled, await isMessageNotificationEnabled()]).toEqual([true, true]);
  await toggle();
  await waitFor(() => expect(result.current.enabled).toBe(false));

  await toggle();
  expect(Toast.getState().message?.text1).toBe('当前环境不支持系统通知');
  vi.stubGlobal('Notification', page);
  await toggle();
  expect(Toast.getState().message?.text1).toBe('请在浏览器设置中允许通知权限后再开启');
  expect([result.current.enabled, await isMessageNotificationEnabled()]).toEqual([false, false]);

  requestPermission.mockResolvedValue('granted');
  await toggle();
  expect([result.current.enabled, await isMessageNotificationEnabled()]).toEqual([true, true]);
});
