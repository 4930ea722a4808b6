import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigationContext } from '@/navigation/navigation-context';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import type { MessageRowProps } from '../../window/chat-view';
import { ChatWindow } from '../../window/ChatWindow';

const drawRow = vi.hoisted(() => vi.fn<() => void>());
vi.mock('../../window/bubble/MessageBubble', async () => {
  const { memo } = await import('react');
  return {
    MessageBubble: memo(function Row({ message }: MessageRowProps) {
      drawRow();
      return <p>{message.message.slice(0, 20)}</p>;
    }),
  };
});

testService({ as: 'complete' });
const CHAT = 101;

/** A page that has sizes: `resize` tells everybody who watches them. */
let columnWidth = 800;
const observers = new Set<() => void>();
const resize = () => act(() => observers.forEach((notify) => notify()));
beforeEach(() => {
  columnWidth = 800;
  vi.stubGlobal(
    'ResizeObserver',
    class {
      #notify: () => void;
      constructor(callback: ResizeObserverCallback) {
        this.#notify = () => callback([], this);
      }
      observe() {
        observers.add(this.#notify);
      }
      unobserve() {}
      disconnect() {
        observers.delete(this.#notify);
      }
    },
  );
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockImplementation(() => columnWidth);
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(600);
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockImplementation(() => columnWidth);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(600);
  vi.stubGlobal('innerWidth', 1400);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterEach(() => {
  observers.clear();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function Page() {
  const conversation = navigationContext.useContext((state) => state.selectedConversation);
  const isListed = navigationContext.useContext((state) => state.chatListLoaded);
  const select = navigationContext.useContext((state) => state.handlerSelectConversationById);
  return (
    <>
      <button type="button" disabled={!isListed} onClick={() => select(CHAT)}>
        open
      </button>
      <ChatWindow
        isSending={false}
        isAuthed
        selectedConvo={conversation}
        isMobile={false}
        isVerySmallScreen={false}
      />
    </>
  );
}
async function openChat() {
  render(<Page />, { wrapper: ClientStores });
  await waitFor(() => expect(screen.getByText('open')).toHaveProperty('disabled', false));
  fireEvent.click(screen.getByText('open'));
  return within(await screen.findByRole('complementary', { name: '结果面板' }));
}
const tabs = () =>
  screen
    .getAllByRole('tab')
    .map((tab) => `${tab.textContent}${tab.getAttribute('aria-selected') === 'true' ? '*' : ''}`);

test('each request opens its tab in the chat that it names, and the list keeps its newest name', async () => {
  await openChat();
  const chat = { chatId: CHAT };
  const card = { ...chat, chatCardId: 77 };
  act(() => emitCrossPlatformEvent('chat:chatCardSidebarOpen', { ...card, chatCardName: '波兰批发商' }));
  expect(tabs()).toEqual(['波兰批发商*']);
  act(() => emitCrossPlatformEvent('chat:chatCardMetadataSync', { ...card, chatCardName: '波兰灯具批发商' }));
  expect(tabs()).toEqual(['波兰灯具批发商*']);
  act(() =>
    emitCrossPlatformEvent('chat:companyBasicDetailOpen', { ...chat, companyId: 31, title: 'Lumena' }),
  );
  expect(tabs()[0]).toBe('Lumena*');
  act(() => emitCrossPlatformEvent('chat:tendataSidebarOpen', { ...chat, messageId: '9', title: '' }));
  expect(tabs()[0]).toBe('海关数据*');
  act(() => emitCrossPlatformEvent('chat:reportPreviewOpen', { ...chat, reportKey: ' a/b--c.md ' }));
  expect(tabs()[0]).toBe('b--c.md*');

  const before = tabs();
  act(() =>
    emitCrossPlatformEvent('chat:tendataSidebarOpen', { chatId: 102, messageId: '8', title: '别处' }),
  );
  act(() => emitCrossPlatformEvent('chat:reportPreviewOpen', { ...chat, reportKey: ' ' }));
  expect(tabs()).toEqual(before);
});

test('drawing the panel wider draws no message anew', async () => {
  const panel = await openChat();
  await waitFor(() => expect(drawRow).toHaveBeenCalled());
  const edge = panel.getByRole('separator');
  drawRow.mockClear();
  fireEvent.pointerDown(edge, { pointerId: 1, button: 0, clientX: 900 });
  for (let x = 890; x > 800; x -= 10) {
    fireEvent.pointerMove(window, { pointerId: 1, clientX: x });
    columnWidth -= 10;
    resize();
  }
  fireEvent.pointerUp(window, { pointerId: 1, clientX: 810 });
  expect(drawRow).not.toHaveBeenCalled();
});
