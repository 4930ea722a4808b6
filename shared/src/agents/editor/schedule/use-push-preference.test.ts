import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Platform } from '@/platform/platform';
import { testService } from '../../../../../service/testing';
import { useAgentSchedulePushPreference } from './use-push-preference';

const service = testService({ as: 'complete' });
/** Only what the hook does differs here; storage and requests stay those of the page. */
function onPhone() {
  vi.spyOn(Platform, 'OS', 'get').mockReturnValueOnce('ios');
  return renderHook(useAgentSchedulePushPreference);
}

test('a phone’s notice is on until it is turned off, and goes back where that was not saved', async () => {
  const { result } = onPhone();
  await waitFor(() => expect(result.current).toMatchObject({ loading: false, enabled: true }));
  service.faults.add({ path: '/push/preferences', method: 'PUT', status: 500, times: 1 });
  act(() => result.current.setEnabled(false));
  await waitFor(() => expect(result.current.saving).toBe(true));
  await waitFor(() => expect(result.current).toMatchObject({ saving: false, enabled: true }));
  act(() => result.current.setEnabled(false));
  await waitFor(() => expect(service.sent('PUT /push/preferences')).toHaveLength(2));
  await waitFor(() => expect(result.current).toMatchObject({ saving: false, enabled: false }));
});

test('elsewhere there is nothing to ask', async () => {
  const { result } = renderHook(useAgentSchedulePushPreference);
  await act(async () => result.current.setEnabled(true));
  expect(result.current).toMatchObject({ enabled: false, loading: false });
  expect(service.sent('GET /push/preferences')).toEqual([]);
});
