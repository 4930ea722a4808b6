import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { getGlobalStorageManager } from './storage-factory';
import { useStorage } from './use-storage';

it('returns the default, then the stored value, and updates when other code changes it', async () => {
  const { result } = renderHook(() => useStorage('k', { defaultValue: true }));
  expect(result.current).toMatchObject({ value: true, loading: true });
  await waitFor(() => expect(result.current).toMatchObject({ value: null, loading: false }));
  await act(() => getGlobalStorageManager().set('k', 'elsewhere', { namespace: 'chat' }));
  expect(result.current.value).toBe('elsewhere');
  await act(() => result.current.removeValue());
  expect(result.current.value).toBe(true);
});
