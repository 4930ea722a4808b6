import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { navigation } from '@/routing/navigation';
import type { StoreApi } from 'zustand';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { BusinessRouteLayout } from './BusinessRouteLayout';
import { DesktopWindowTitleBar } from './DesktopWindowTitleBar';
import { usesSidebarFrame } from './frame-of-route';
import { isMobileDetailRoute, phoneTabOfRoute } from './phone-route';

testService({ as: 'complete' });
beforeEach(() => {
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
});

it.each([
  ['/chat', true],
  ['/chat/42', true],
  ['/customer', true],
  ['/customer/chat-card', false],
  ['/credit-modal', false],
  ['/knowledge-base/files/report/7', true],
  ['/sharing', false],
])('shows the sidebar at %s: %s', (path, result) => {
  startRouter(path);
  expect(usesSidebarFrame(path)).toBe(result);
});

it.each([
  ['/chat/42', true],
  ['/file', true],
  ['/chatter', false],
  ['/customer', false],
])('can show a detail at %s on a phone: %s', (path, result) =>
  expect(isMobileDetailRoute(path, '/chat', '/file')).toBe(result),
);

it.each([
  ['/knowledge-base/files', 'file'],
  ['/knowledge-base/wiki', 'file'],
  ['/customer-company-detail', 'customer'],
  ['/customer-company-detail-in-chat', 'chat'],
  ['/inbox', null],
])('assigns %s to the phone tab %s', (path, tab) => {
  startRouter(path);
  expect(phoneTabOfRoute(path)).toBe(tab);
});

let chat: StoreApi<ChatContextValue>;
function Chat() {
  const store = ChatContext.useStoreApi();
  useLayoutEffect(() => {
    chat = store;
  }, [store]);
  return null;
}
function renderOnPhone(address: string) {
  startRouter(address);
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  render(
    <BusinessRouteLayout routePath={address}>
      <Chat />
      页面
    </BusinessRouteLayout>,
    { wrapper: ClientStores },
  );
}

describe('on a phone-wide page', () => {
  it('shows a header for a chat, and returns from there to the list with its tabs', async () => {
    renderOnPhone('/chat/104');
    await screen.findByText('给 Marisol 的报价跟进邮件');
    expect(screen.getByText('Casa Brillante S.L.')).toBeTruthy();
    expect(await screen.findByRole('button', { name: '积分' })).toBeTruthy();
    expect(screen.queryByRole('navigation')).toBeNull();
    fireEvent.click(screen.getByLabelText('返回'));
    const tab = await screen.findByRole('button', { name: '聊天' });
    expect(tab.getAttribute('aria-current')).toBe('page');
    await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
    expect(screen.getByRole('navigation')).toBeTruthy();
  });

  it('opens an area with its tab', async () => {
    renderOnPhone('/customer');
    fireEvent.click(await screen.findByRole('button', { name: '聊天' }));
    await waitFor(() => expect(navigation.getCurrentRoute()).toBe('/chat'));
    expect(screen.queryByLabelText('返回')).toBeNull();
  });

  it.each([
    [
      'a question about a customer',
      () => {
        chat.getState().enqueueComposerIntent({ forceNewChat: true });
        navigation.navigate('/chat');
      },
    ],
    ['a chat that is linked to', () => emitCrossPlatformEvent('chat:openConversation', { chatId: 104 })],
  ])('opens the chat instead of the list for %s', async (_, ask) => {
    renderOnPhone('/customer');
    fireEvent.click(await screen.findByRole('button', { name: '客户' }));
    act(ask);
    await screen.findByLabelText('返回');
  });
});

describe('the title bar', () => {
  const invoke = vi.fn(async () => ({ ok: true }));
  const asHost = () => {
    vi.stubGlobal('hostBridge', { invoke });
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Electron/45.0');
  };

  it('is empty outside the desktop client', () => {
    expect(render(<DesktopWindowTitleBar />).container.innerHTML).toBe('');
  });

  it('sends commands to the window and toggles the sidebar', () => {
    asHost();
    render(<DesktopWindowTitleBar />);
    for (const name of ['最小化', '关闭']) fireEvent.click(screen.getByLabelText(name));
    expect(invoke.mock.calls.flat()).toEqual(['window-minimize', 'window-close']);
    fireEvent.click(screen.getByLabelText('收起侧边栏'));
    fireEvent.click(screen.getByLabelText('展开侧边栏'));
    expect(screen.getByLabelText('收起侧边栏')).toBeTruthy();
  });
});
