import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ChatViewContext, type ChatView } from '../../chat-view';
import { MessageWithInterrupts } from './MessageWithInterrupts';

test('never shows more of a growing text than a moment later', async () => {
  vi.useFakeTimers();
  const view = { mode: 'normal', exportMode: false } as ChatView;
  const show = (message: string) => (
    <ChatViewContext value={view}>
      <MessageWithInterrupts message={{ id: 2, type: 'SYSTEM', message }} isStreaming />
    </ChatViewContext>
  );
  const { rerender, container } = render(show(''));
  rerender(show('找到 42 家公司'));
  const lengths = [container.textContent.length];
  for (let step = 0; step < 5; step++) {
    await act(() => vi.advanceTimersByTimeAsync(50));
    lengths.push(container.textContent.length);
  }
  expect(lengths).toEqual(lengths.toSorted((one, other) => one - other));
});
