import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import '@/chat/window/list/ChatMessagesFlatList';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { requestAs } from '../../../../service/ask';
import { messagesOf } from '../../../../service/chat/message-store';
import { testService } from '../../../../service/testing';
import SharingPage from './SharingPage';

const service = testService();
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(1100);
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(100);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(900);
});

/** Shares all messages of chat 116, which has more than one page of them. */
async function share(): Promise<string> {
  const message_ids = messagesOf(service.world, 116).map(({ id }) => id);
  const response = await requestAs(service, 'complete')('POST', '/sharing/messages', {
    name: '客户',
    chat_id: 116,
    message_ids,
  });
  return encodeURIComponent((await response.json()).group.meta.hash);
}
function open(hash: string): void {
  startRouter(`/sharing?sharing_hash=${hash}`);
  render(<SharingPage />, { wrapper: ClientStores });
}

const panel = () => screen.queryByRole('complementary', { name: '结果面板' });

test("scrolls a guest to the newest message and requests none of the owner's data", async () => {
  open(await share());
  const newest = messagesOf(service.world, 116).at(-1)?.id;
  await waitFor(() => expect(document.querySelector(`[data-message-id="${newest}"]`)).toBeTruthy());
  await screen.findByText('去对话');
  expect(screen.queryByRole('textbox')).toBeNull();
  expect(service.requests.filter(({ path }) => path.startsWith('/chats'))).toEqual([]);
});

test('opens the shared companies beside the chat until the guest closes them', async () => {
  open(encodeURIComponent('own+1/lance'));
  await waitFor(() => expect(panel()).toBeTruthy());
  const button = screen.getByRole('button', { name: '共享的潜客列表' });
  await userEvent.click(button);
  expect(panel()).toBeNull();
  await userEvent.click(button);
  expect(panel()).toBeTruthy();
});

test('offers a retry when a shared chat could not be loaded', async () => {
  const hash = await share();
  service.faults.add({ path: '/sharing', times: 1 });
  open(hash);
  await userEvent.click(await screen.findByText('重试'));
  await screen.findByText('去对话');
});

test.each(['unknown', 'emptied'])('reports an %s link as invalid', async (kind) => {
  const hash = await share();
  if (kind === 'emptied') messagesOf(service.world, 116).splice(0);
  open(kind === 'emptied' ? hash : 'nothing');
  await screen.findByText('无效的分享链接');
  expect(screen.queryByText('重试')).toBeNull();
});
