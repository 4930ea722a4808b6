import { act, renderHook, waitFor } from '@testing-library/react';
import { createElement, type ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { AuthProvider, createAuthStore } from '@/core/auth';
import { Platform } from '@/platform/platform';
import { testService } from '../../../../../service/testing';
import { getPushPreferences, updatePushPreferences } from '../../calls/push-preferences';
import { useAgentSchedulePushPreference } from './use-push-preference';

const service = testService({ as: 'complete' });
/** Only the next read of the platform, by the hook, returns a phone. Storage and requests work as on the desktop. */
function onPhone() {
  const store = createAuthStore();
  const wrapper = ({ children }: { children: ReactNode }) => createElement(AuthProvider, { store }, children);
  vi.spyOn(Platform, 'OS', 'get').mockReturnValueOnce('ios');
  return renderHook(useAgentSchedulePushPreference, { wrapper });
}

test('phone notifications are on by default; a failed save resets the switch', async () => {
  const { result } = onPhone();
  await waitFor(() => expect(result.current).toMatchObject({ reading: { state: 'data' }, enabled: true }));
  service.faults.add({ path: '/push/preferences', method: 'PUT', status: 500, times: 1 });
  act(() => result.current.setEnabled(false));
  await waitFor(() => expect(result.current.saving).toBe(true));
  await waitFor(() => expect(result.current).toMatchObject({ saving: false, enabled: true }));
  act(() => result.current.setEnabled(false));
  await waitFor(() => expect(service.sent('PUT /push/preferences')).toHaveLength(2));
  await waitFor(() => expect(result.current).toMatchObject({ saving: false, enabled: false }));
  // A setting that the service does not know is refused, not lost.
  expect(await updatePushPreferences({ unknown: true } as {})).toMatchObject({ status: 400 });
  expect(await getPushPreferences()).toMatchObject({ data: { agent_schedule_result_enabled: false } });
});

test('sends no request on other devices', async () => {
  const { result } = renderHook(useAgentSchedulePushPreference, { wrapper: AuthProvider });
  await act(async () => result.current.setEnabled(true));
  expect(result.current).toMatchObject({ enabled: false });
  expect(service.sent('GET /push/preferences')).toEqual([]);
});
