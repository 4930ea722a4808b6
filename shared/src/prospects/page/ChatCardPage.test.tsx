import { fireEvent, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { navigation } from '@/routing/navigation';
import { getGlobalRouter } from '@/routing/router';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../../service/account/seed';
import { testService } from '../../../../service/testing';
import { CustomerProvider, useCustomerStore, type CustomerContextValue } from '../store/store';
import CompanyBasicDetailPageInChat from '../profile/CompanyBasicDetailPageInChat';
import ChatCardPage from './ChatCardPage';

const service = testService({ as: 'complete' });

it('shows the companies of the selected card and navigates back without one', async () => {
  startRouter('/chat');
  navigation.navigate('/customer/chat-card');
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const store = result.current;
  store.getState().setSelectedChatCard({ chatCardId: 103, chatId: 103, name: '西班牙灯具进口商' });
  render(
    <CustomerProvider store={store}>
      <ChatCardPage />
    </CustomerProvider>,
    { wrapper: ClientStores },
  );
  const page = within(screen.getByRole('region', { name: '潜客列表' }));
  expect(page.getByRole('heading', { name: '西班牙灯具进口商' })).toBeTruthy();
  expect((await page.findAllByRole('article')).length).toBeGreaterThan(1);
  await userEvent.click(page.getByRole('button', { name: '返回' }));
  await waitFor(() => expect(getGlobalRouter()?.getCurrentRoute()).toBe('/chat'));
  expect(screen.queryByRole('region', { name: '潜客列表' })).toBeNull();
});

it('closes the tab of a company that is moved to the recycle bin', async () => {
  // The panel is rendered once the page has a width.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(1000);
  startRouter('/chat');
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const store = result.current;
  store.getState().setSelectedChatCard({ chatCardId: 103, chatId: 103, name: '西班牙灯具进口商' });
  render(
    <CustomerProvider store={store}>
      <ChatCardPage />
    </CustomerProvider>,
    { wrapper: ClientStores },
  );
  const [row] = await screen.findAllByRole('article');
  const [title] = within(row!).getAllByRole('button');
  await userEvent.click(title!);
  await userEvent.click(await screen.findByRole('button', { name: '在标签中打开' }));
  expect(await screen.findAllByRole('tab')).toHaveLength(1);
  await userEvent.click(within(row!).getByRole('button', { name: '更多操作' }));
  await userEvent.click(await screen.findByRole('menuitem', { name: '移进回收站' }));
  await userEvent.click(await screen.findByRole('button', { name: '移入回收站' }));
  await waitFor(() => expect(screen.queryByRole('tab')).toBeNull());
});

it.each([
  {
    path: '/customer/chat-card',
    Page: ChatCardPage,
    async open(store: StoreApi<CustomerContextValue>) {
      store.getState().setSelectedChatCard({ chatCardId: 103, chatId: 103, name: '西班牙灯具进口商' });
      return '西班牙灯具进口商';
    },
  },
  {
    path: '/customer-company-detail-in-chat',
    Page: CompanyBasicDetailPageInChat,
    async open(store: StoreApi<CustomerContextValue>) {
      const company = await waitFor(() => {
        const [first] = store.getState().companies;
        if (!first) throw new Error('no company yet');
        return first;
      });
      store.getState().openCompanyDetailFromChat(company.id, 103);
      return company.display_name!;
    },
  },
])('$path shows the same after a reload on a phone', async ({ path, Page, open }) => {
  startRouter('/chat');
  navigation.navigate(path);
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const title = await open(result.current);
  const first = render(
    <CustomerProvider store={result.current}>
      <Page />
    </CustomerProvider>,
    { wrapper: ClientStores },
  );
  first.unmount();
  render(<Page />, { wrapper: ClientStores });
  expect(await screen.findByRole('heading', { level: 1, name: title })).toBeTruthy();
});

it('does not report a company as missing if it cannot be loaded after a reload', async () => {
  startRouter('/customer-company-detail-in-chat');
  const note = { companyId: 9001, chatId: null };
  window.history.replaceState(
    { ...window.history.state, [`company ${ACCOUNTS.complete.user_id}`]: note },
    '',
  );
  vi.spyOn(console, 'error').mockReturnValue();
  const removeFault = service.faults.add({ path: '/prospect/*', status: 503 });
  render(<CompanyBasicDetailPageInChat />, { wrapper: ClientStores });
  const retry = await screen.findByRole('button', { name: '重试' });
  expect(screen.queryByText('未找到潜客信息')).toBeNull();
  removeFault();
  fireEvent.click(retry);
  await waitFor(() => expect(screen.getByRole('heading', { level: 1 }).textContent).not.toBe('潜客详情'));
});
