import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from './events';

test('an event is heard with what was drawn last, and by nobody who has gone', () => {
  const heard = vi.fn<(shown: number) => void>();
  const { rerender, unmount } = renderHook(
    (shown) => useCrossPlatformEvent('credit_done', () => heard(shown)),
    { initialProps: 1 },
  );
  rerender(2);
  emitCrossPlatformEvent('credit_done');
  unmount();
  emitCrossPlatformEvent('credit_done');
  expect(heard.mock.calls).toEqual([[2]]);
});
