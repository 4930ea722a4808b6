import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { useTabCounts } from './use-tab-counts';

const service = testService({ as: 'complete' });

it('keeps the count that the mail list reported while an older response was on its way', async () => {
  const release = service.hold('GET /outreach/workbench');
  const { result } = renderHook(() => useTabCounts(false), { wrapper: ClientStores });
  act(() => result.current.reportUnread(99));
  release();
  await waitFor(() => expect(result.current.agents).not.toEqual([]));
  expect(result.current.unread).toBe(99);
});
