import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from './events';

test('calls the handler of the last render, and none after unmount', () => {
  const handler = vi.fn<(value: number) => void>();
  const { rerender, unmount } = renderHook(
    (value) => useCrossPlatformEvent('credit_done', () => handler(value)),
    { initialProps: 1 },
  );
  rerender(2);
  emitCrossPlatformEvent('credit_done');
  unmount();
  emitCrossPlatformEvent('credit_done');
  expect(handler.mock.calls).toEqual([[2]]);
});
