import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Platform } from '@/platform/platform';
import type { ChatMessage } from '@/conversation/types';
import { menuLeft } from './menu-left';
import { CopyOnLongPress } from './CopyOnLongPress';

afterEach(() => {
  Platform.OS = 'web';
});

test.each([
  [350, 400, 150],
  [100, 400, 100],
  [192, 400, 192],
  [150, 300, 8],
])('a press at %i of %i opens the menu at %i', (x, width, left) => expect(menuLeft(x, width)).toBe(left));

const answer: ChatMessage = { id: 2, type: 'SYSTEM', message: '好的', status: '检索 <b>A&B</b>' };
function press(message: ChatMessage): void {
  vi.useFakeTimers();
  render(<CopyOnLongPress message={message}>步骤</CopyOnLongPress>);
  fireEvent.pointerDown(screen.getByText('步骤'), { clientX: 20, clientY: 20 });
  act(() => void vi.advanceTimersByTime(600));
}

test('a long press offers the status text for selection, but not on the desktop', () => {
  press(answer);
  expect(screen.queryByRole('dialog')).toBeNull();
  document.body.replaceChildren();
  Platform.OS = 'ios';
  press(answer);
  fireEvent.click(screen.getByText('选择文字'));
  const page = screen.getByTitle<HTMLIFrameElement>('选择文字');
  expect(page.getAttribute('sandbox')).toBe('');
  expect(page.srcdoc).toContain('检索 &lt;b&gt;A&amp;B&lt;/b&gt;');
});
