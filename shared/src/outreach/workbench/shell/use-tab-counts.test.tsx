import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { useTabCounts } from './use-tab-counts';

const service = testService({ as: 'complete' });

it('keeps the count that the mail list reported while an older response was on its way', async () => {
  service.faults.add({ path: '/outreach/workbench', afterwards: true, slow: 300 });
  const { result } = renderHook(() => useTabCounts(false), { wrapper: ClientStores });
  await waitFor(() => expect(service.requests.map(({ path }) => path)).toContain('/outreach/workbench'));
  act(() => result.current.reportUnread(99));
  await waitFor(() => expect(result.current.agents).not.toEqual([]));
  expect(result.current.unread).toBe(99);
});
