import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { AuthProvider } from '@/core/auth';
import { loadedData, useReading } from '.';

// In a file of its own, because the code is loaded only once.
let canFetchCode = false;
vi.mock(import('./engine'), async (fetchCode) => {
  if (!canFetchCode) throw new TypeError('Failed to fetch dynamically imported module');
  return fetchCode();
});

it('reads as soon as its code can be loaded', async () => {
  const read = vi.fn(async () => ({ data: 'Müller', status: 200 }));
  const { result } = renderHook(() => useReading(['name'], read, { forGuests: true }), {
    wrapper: AuthProvider,
  });
  await waitFor(() => expect(result.current.failure).toMatchObject({ status: 500 }));
  canFetchCode = true;
  await act(async () => window.dispatchEvent(new Event('online')));
  await waitFor(() => expect(loadedData(result.current)).toBe('Müller'));
});
