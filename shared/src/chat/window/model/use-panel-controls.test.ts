import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { usePanelControls } from './use-panel-controls';

test.each([
  ['waits for it', 7, 1],
  ['is forgotten in another chat', 8, 0],
])('a press before the panel has loaded %s', (_, chatId, times) => {
  const { result, rerender } = renderHook(usePanelControls, { initialProps: 7 });
  const [early, take] = result.current;
  early.handleToggleAgentSidebar();
  early.handleToggleAgentSidebar();
  rerender(chatId);
  const toggleAgent = vi.fn();
  act(() => take({ ...early, handleToggleAgentSidebar: toggleAgent }));
  act(() => take({ ...early, handleToggleAgentSidebar: toggleAgent }));
  expect(toggleAgent).toHaveBeenCalledTimes(times);
});
