import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvent } from '@/platform/events';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import { navigationContext, type NavigationContextValue } from '@/navigation/navigation-context';
// Replaces the real message row, which loads code on first use and would slow the tests down.
import '@/prospects/filter/CustomerProspectFilterModal';
import '@/prospects/profile/CompanyDetailScopedContent';
import { ChatCardRightPanel } from './ChatCardRightPanel';
import { NO_PANEL } from './panel-state';
import { analysisTab, companyReportTab, companyTab, prospectListTab } from './tabs';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import type { MessageRowProps } from '../../window/chat-view';
import { ChatWindow } from '../../window/ChatWindow';
import type { ChatWindowProps } from '../../window/window-props';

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

/** jsdom has no layout: these give the page sizes, and `resize` notifies the observers. */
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
  Element.prototype.scrollIntoView = vi.fn<() => void>();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterEach(() => {
  observers.clear();
  vi.restoreAllMocks();
});

const stores = {} as { chat: StoreApi<ChatContextValue>; navigation: StoreApi<NavigationContextValue> };
function Page(props: Partial<ChatWindowProps>) {
  const chat = ChatContext.useStoreApi();
  const navigation = navigationContext.useStoreApi();
  useEffect(() => void Object.assign(stores, { chat, navigation }), [chat, navigation]);
  const isListed = navigationContext.useContext((state) => state.chatListLoaded);
  const select = navigationContext.useContext((state) => state.handlerSelectConversationById);
  return (
    <>
      <button type="button" disabled={!isListed} onClick={() => select(CHAT)}>
        open
      </button>
      <ChatWindow isPhone={false} {...props} />
    </>
  );
}
async function selectChat(props?: Partial<ChatWindowProps>) {
  render(<Page {...props} />, { wrapper: ClientStores });
  await waitFor(() => expect(screen.getByText('open')).toHaveProperty('disabled', false));
  fireEvent.click(screen.getByText('open'));
}
async function openChat() {
  await selectChat();
  return within(await screen.findByRole('complementary', { name: '结果面板' }));
}
const tabs = () =>
  screen
    .getAllByRole('tab')
    .map((tab) => `${tab.textContent}${tab.getAttribute('aria-selected') === 'true' ? '*' : ''}`);

test("opens each requested tab only in the chat it belongs to, and updates the list's name", async () => {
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

test('does not replace a list while companies are selected in it', async () => {
  const panel = await openChat();
  const ticks = () => panel.getAllByRole('checkbox', { name: /^选择 / });
  fireEvent.click(await panel.findByRole('button', { name: '批量操作' }));
  await waitFor(() => expect(ticks().length).toBeGreaterThan(0));
  fireEvent.click(ticks()[0]!);
  const [list] = tabs();
  const found = { chatId: CHAT, chatCardId: 77, chatCardName: '波兰批发商', byAnswer: true };
  act(() => emitCrossPlatformEvent('chat:chatCardSidebarOpen', found));
  expect(tabs()).toEqual([list]);
  expect(ticks()[0]).toHaveProperty('checked', true);

  fireEvent.click(panel.getByRole('button', { name: '清空' }));
  await waitFor(() => expect(tabs()).toEqual(['波兰批发商*']));
});

test('does not replace a list while one of its dialogs is open', async () => {
  const panel = await openChat();
  await panel.findByRole('button', { name: '批量操作' });
  const [list] = tabs();
  fireEvent.click(panel.getByRole('button', { name: /更多条件/ }));
  const dialog = await screen.findByRole('dialog');
  const found = { chatId: CHAT, chatCardId: 77, chatCardName: '波兰批发商', byAnswer: true };
  act(() => emitCrossPlatformEvent('chat:chatCardSidebarOpen', found));
  expect(dialog.isConnected).toBe(true);
  fireEvent.click(within(dialog).getByRole('button', { name: '取消' }));
  await waitFor(() => expect(tabs()).toEqual(['波兰批发商*']));
  expect(list).not.toBe('波兰批发商*');
});

test("names a report's tab after its title, and links to the chat that wrote it", async () => {
  const panel = await openChat();
  const reportKey = 'reports/u-complete/check--1105.md';
  act(() => emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: CHAT, reportKey }));
  expect(tabs()[0]).toBe('check--1105.md*');
  await waitFor(() => expect(tabs()[0]).toBe('Oriel Trading FZE 背景调查报告*'));

  const company = { chatId: CHAT, companyId: 205, title: 'Nordwind' };
  act(() => emitCrossPlatformEvent('chat:companyBasicDetailOpen', company));
  // This report was written by another chat.
  fireEvent.click(await panel.findByRole('button', { name: '返回 AI 分析列表' }));
  fireEvent.click(await panel.findByRole('button', { name: 'Nordwind Leuchten GmbH 背景调查报告' }));
  const back = await panel.findByRole('button', { name: '返回原对话' });
  expect(tabs()[0]).toBe('Nordwind Leuchten GmbH 背景调查报告*');
  const opened = vi.fn();
  const { remove } = subscribeCrossPlatformEvent('chat:openConversation', opened);
  fireEvent.click(back);
  remove();
  expect(opened).toHaveBeenCalledWith({ chatId: 102 });
  // Waits for the last request, which would otherwise end in the next test's session.
  expect(await screen.findByText('用一句话说说它靠不靠谱')).toBeTruthy();
});

test('keeps the results of a chat readable when a question about a company opens another chat', async () => {
  const panel = await openChat();
  const { getMessagesFromMemory, setMessages, enqueueComposerIntent } = stores.chat.getState();
  const answer = getMessagesFromMemory(CHAT).find(({ actions }) => String(actions).includes('"tendata"'));
  const draft = { id: 9001, type: 'SYSTEM', message: '', report_preview_markdown: '# 写到一半' } as const;
  act(() => setMessages(CHAT, (messages) => [...messages, draft]));
  act(() => {
    emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: CHAT, mid: '9001' });
    emitCrossPlatformEvent('chat:tendataSidebarOpen', {
      chatId: CHAT,
      messageId: String(answer!.id),
      title: '',
    });
  });
  act(() => enqueueComposerIntent({ targetConversationId: 102, presetChatInput: '它靠谱吗' }));
  await waitFor(() => expect(stores.navigation.getState().selectedConversationId).toBe(102));
  expect(await panel.findByRole('heading', { name: /^第 1 轮/ })).toBeTruthy();
  fireEvent.click(panel.getByRole('tab', { name: '写到一半' }));
  expect(await panel.findByRole('heading', { name: '写到一半' })).toBeTruthy();
});

test.each([{ mid: '9' }, { reportKey: 'a/b.md' }])(
  'the report %j counts as open only while it is visible, since the sidebar collapses for it',
  async (report) => {
    await openChat();
    act(() => emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: CHAT, ...report }));
    expect(stores.chat.getState().reportPreviewVisable).toBe(true);
    act(() => stores.navigation.getState().handleNewChat());
    await waitFor(() => expect(screen.queryByRole('complementary', { name: '结果面板' })).toBeNull());
    expect(stores.chat.getState().reportPreviewVisable).toBe(false);
  },
);

test('a closed report of a shared chat no longer counts as open', async () => {
  await selectChat({ mode: 'sharing', selectedConvo: { id: 103 } });
  await waitFor(() => {
    act(() => emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: 103, reportKey: 'a/b.md' }));
    fireEvent.click(screen.getByRole('button', { name: '关闭面板' }));
  });
  expect(stores.chat.getState().reportPreviewVisable).toBe(false);
});

test('forwards pressed cards from a window without a panel, but not the ones that an answer opens', async () => {
  const onBlocked = vi.fn();
  await selectChat({ embeddedInSidebar: true, onBlockedSidebarAction: onBlocked });
  const card = { chatId: CHAT, chatCardId: 77, chatCardName: '波兰批发商' };
  const customs = { chatId: CHAT, messageId: '9', title: '' };
  act(() => {
    emitCrossPlatformEvent('chat:chatCardSidebarOpen', { ...card, byAnswer: true });
    emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: CHAT, mid: '9', byAnswer: true });
    emitCrossPlatformEvent('chat:tendataSidebarOpen', { ...customs, action: { type: 'tendata' } });
  });
  act(() => emitCrossPlatformEvent('chat:chatCardSidebarOpen', card));
  const blocked = { type: 'chatCard', chatCardId: 77, chatCardName: '波兰批发商' };
  await waitFor(() => expect(onBlocked.mock.calls).toEqual([[blocked]]));
  act(() => emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: CHAT, mid: '9' }));
  expect(onBlocked).toHaveBeenCalledTimes(2);
  await waitFor(() => expect(stores.chat.getState().reportPreviewVisable).toBe(false));
});

test.each([
  ['a company', companyTab(1001, undefined)],
  ["a chat's analysis of it", analysisTab(1001, '102', undefined)],
  ['one of its reports', companyReportTab(1001, { id: 5, key: 'a/b.md' })],
])('on phones, going back from %s leads to the list of prospects', async (_, tab) => {
  const list = prospectListTab(11, undefined);
  const dispatch = vi.fn();
  const show = ({ key: activeKey }: { key: string }) => {
    const state = { ...NO_PANEL, chatId: CHAT, isOpen: true, tabs: [list, tab], activeKey };
    const panelFocus = { consumeFocusRequest: () => false };
    const panel = { state, dispatch, panelFocus, onPhone: true, sharedChatCompanies: [] };
    const chatWindow = { chatId: CHAT, mode: 'normal', source: {} };
    return <ChatCardRightPanel chatWindow={chatWindow as never} panel={panel as never} />;
  };
  const { rerender } = render(show(list), { wrapper: ClientStores });
  rerender(show(tab));
  await userEvent.keyboard('{Escape}');
  expect(dispatch.mock.calls).toEqual([[{ type: 'activate', key: list.key }]]);
});

test('resizes the panel without rendering messages', async () => {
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
