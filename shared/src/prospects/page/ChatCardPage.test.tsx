import { render, renderHook, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { navigation } from '@/routing/navigation';
import { getGlobalRouter } from '@/routing/router';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../service/testing';
import { CustomerProvider, useCustomerStore } from '../store/store';
import ChatCardPage from './ChatCardPage';

testService({ as: 'complete' });

it('shows the companies of the chosen card, and leaves once none is chosen', async () => {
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
