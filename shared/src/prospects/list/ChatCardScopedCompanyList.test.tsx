import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect, useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { useAuthStore, type AuthContextValue } from '@/core/auth';
import { getGlobalAuthTokenStorage } from '@/core/session/global-token-store';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import { navigationContext, type NavigationContextValue } from '@/navigation/navigation-context';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import { getGlobalRouter } from '@/routing/router';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../../service/account/seed';
import { companies, prospectTags } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { EMPTY_PROSPECT_ADVANCED_FILTER } from '../filter/model';
import { useCustomerStore } from '../store/store';
import { writeChatCardListQuery } from './card-queries';
import { ChatCardScopedCompanyList } from './ChatCardScopedCompanyList';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const [CARD, CHAT] = [103, 101];
const stores = {} as {
  auth: StoreApi<AuthContextValue>;
  chat: StoreApi<ChatContextValue>;
  shell: StoreApi<NavigationContextValue>;
};
function Card({ id = CARD }: { id?: number }) {
  const [auth, chat, shell] = [useAuthStore(), ChatContext.useStoreApi(), navigationContext.useStoreApi()];
  useEffect(() => void Object.assign(stores, { auth, chat, shell }), [auth, chat, shell]);
  return id ? <ChatCardScopedCompanyList chatCardId={id} selectedChatId={CHAT} /> : null;
}
const search = () => screen.findByRole<HTMLInputElement>('textbox', { name: '搜索公司' });

it('restores the search of each card, for the same user only', async () => {
  const { rerender, unmount } = render(<Card />, { wrapper: ClientStores });
  await user.type(await search(), 'GmbH');
  rerender(<Card id={104} />);
  expect((await search()).value).toBe('');
  rerender(<Card id={0} />);
  rerender(<Card />);
  expect((await search()).value).toBe('GmbH');
  unmount();
  render(<Card />, { wrapper: ClientStores });
  expect((await search()).value).toBe('');
});

it.each([true, false])(
  'ignores a condition with a deleted tag; other tags are left: %s',
  async (hasOthers) => {
    if (!hasOthers) service.world.set(prospectTags, []);
    const advancedFilter = { ...EMPTY_PROSPECT_ADVANCED_FILTER, tagIds: [99_999] };
    const FilteredCard = () => {
      const store = useCustomerStore();
      useState(() => writeChatCardListQuery(store, CARD, { searchQuery: '', advancedFilter }));
      return <Card />;
    };
    render(<FilteredCard />, { wrapper: ClientStores });
    expect((await screen.findAllByRole('article')).length).toBeGreaterThan(0);
  },
);

it('marks and deselects companies that another device trashed when the user returns', async () => {
  render(<Card />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: '批量操作' }));
  const boxes = await screen.findAllByRole('checkbox', { name: /^选择 / });
  for (const box of boxes.slice(0, 2)) await user.click(box);
  await screen.findByText((_, element) => element?.textContent === '当前已选择 2 家');
  const name = boxes[0]!.getAttribute('aria-label') ?? boxes[0]!.closest('label')!.textContent;
  const one = service.world.get(companies).find(({ display_name }) => name === `选择 ${display_name}`)!;
  one.deleted_at = service.world.time();
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  act(() => void window.dispatchEvent(new Event('focus')));
  later.mockRestore();
  await screen.findAllByText('已在回收站');
  await screen.findByText((_, element) => element?.textContent === '当前已选择 1 家');
});

it('loads the companies after signing in again', async () => {
  const tokens = getGlobalAuthTokenStorage();
  const session = await tokens.getAllAuthData();
  service.faults.add({ path: '/prospect/companies', status: 401 });
  const { rerender } = render(<Card id={104} />, { wrapper: ClientStores });
  await waitFor(async () => expect(await tokens.checkAuthStatus()).toBe(false));
  service.faults.clear();
  rerender(<Card />);
  await waitFor(() => expect(screen.queryByText('潜客加载中...')).toBeNull());
  await act(() => stores.auth.getState().setAuthData(session!));
  await screen.findAllByRole('article');
});

it.each([
  { when: 'the chat is idle', route: '/chat', open: CHAT, sent: true, box: '你好' },
  { when: 'it is answering', route: '/chat', open: CHAT, busy: true, box: '你好\n帮我获取更多客户' },
  { when: 'another page is in front', route: '/bgcheck', open: CHAT, asked: true, box: '你好' },
  { when: 'another chat is open', route: '/chat', open: 102, asked: true, box: '你好' },
])('requests more customers in the card’s chat when $when', async (given) => {
  startRouter(`#${given.route}`);
  render(<Card />, { wrapper: ClientStores });
  await screen.findAllByRole('button', { name: '获取更多客户' });
  const { chat, shell } = stores;
  const sent: string[] = [];
  const { remove } = subscribeCrossPlatformEvent('sendPrebuildPrompt', ({ prompt }) => sent.push(prompt));
  act(() => {
    shell.setState({ selectedConversationId: given.open });
    shell.getState().setChatInput('你好');
    const { getSSEStreamState } = chat.getState();
    chat.setState({
      getSSEStreamState: (id) => ({ ...getSSEStreamState(id), isReconnecting: given.busy === true }),
    });
  });
  await user.click(screen.getAllByRole('button', { name: '获取更多客户' })[0]!);
  remove();
  expect(sent).toEqual(given.sent ? ['帮我获取更多客户'] : []);
  expect(shell.getState().chatInput).toBe(given.box);
  expect(chat.getState().peekPendingComposerIntent()).toEqual(
    given.asked
      ? { targetConversationId: CHAT, presetChatInput: '帮我获取更多客户', autoSend: true, quotes: [] }
      : null,
  );
  expect(getGlobalRouter()?.getCurrentRoute()).toMatch(/^\/chat/);
});

it("offers no more customers in a colleague's chat, nor before the user record is loaded", async () => {
  render(<Card />, { wrapper: ClientStores });
  await screen.findAllByRole('button', { name: '获取更多客户' });
  const { shell } = stores;
  const chat = shell.getState().conversations.find(({ id }) => id === CHAT);
  act(() => shell.setState({ selectedConversation: { ...chat!, user_id: 'u-colleague' }, userInfo: null }));
  expect(screen.queryByRole('button', { name: '获取更多客户' })).toBeNull();
});

const openFilter = async () => user.click(await screen.findByRole('button', { name: '更多条件' }));
it('offers an administrator only the tags of the companies’ owner', async () => {
  service.signIn('admin');
  const [system] = service.world.get(prospectTags);
  const { user_id } = ACCOUNTS.quota;
  service.world.get(prospectTags).push({ ...system!, id: 99, name: '同事的标签', color: null, user_id });
  const { rerender } = render(<Card />, { wrapper: ClientStores });
  await openFilter();
  await screen.findByRole('button', { name: system!.name });
  expect(screen.queryByRole('button', { name: '同事的标签' })).toBeNull();
  const found = service.world.get(companies).find((company) => company.user_id === user_id)!;
  rerender(<Card id={found.chat_card_ids[0]} />);
  await openFilter();
  await screen.findByRole('button', { name: '同事的标签' });
});

const names = () => screen.getAllByRole('article').map(({ textContent }) => textContent?.slice(0, 12));
it('restores the list’s order when a search is cleared with the pointer on a result', async () => {
  render(<Card />, { wrapper: ClientStores });
  const box = await search();
  const before = names().slice(0, 5);
  await user.type(box, before[2]!);
  await user.hover(screen.getAllByRole('article')[0]!);
  expect(names()[0]).toBe(before[2]);
  fireEvent.change(box, { target: { value: '' } });
  expect(names().slice(0, 5)).toEqual(before);
});
