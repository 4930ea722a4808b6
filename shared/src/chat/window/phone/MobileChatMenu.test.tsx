import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useNavigationContext } from '@/navigation/navigation-context';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../../service/testing';
import { MobileChatMenu } from './MobileChatMenu';

const service = testService({ as: 'complete' });

test('does not claim "no files" while loading or after a failure', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const mend = service.faults.add({ path: '/files', status: 503 });
  render(<MobileChatMenu />, { wrapper: ClientStores });
  await screen.findByText('加载中...');
  const retry = await screen.findByRole('button', { name: '重试' });
  expect(screen.queryByText('暂未生成文件')).toBeNull();
  mend();
  fireEvent.click(retry);
  await screen.findByText('暂未生成文件');
});

const MenuOfOpenChat = () =>
  useNavigationContext((state) => state.selectedConversationId) > 0 ? <MobileChatMenu /> : null;
test('opens a report beside its chat, and an uploaded markdown file in the file library', async () => {
  const data = [
    { id: 1, chat_id: 101, key: 'reports/me/a.md', meta: { file_name: '背调.md' } },
    { id: 2, chat_id: 101, key: 'chat-image/me/101/b.md', meta: { file_name: '产品.md' } },
  ];
  service.faults.add({ path: '/files', body: { data, total: 2 } });
  startRouter('/chat/101');
  render(<MenuOfOpenChat />, { wrapper: ClientStores });
  const reports: unknown[] = [];
  const subscription = subscribeCrossPlatformEvent(
    'chat:reportPreviewOpen',
    (event) => void reports.push(event),
  );
  fireEvent.click(await screen.findByText('背调.md'));
  expect(reports).toMatchObject([{ chatId: 101, reportKey: 'reports/me/a.md' }]);
  fireEvent.click(screen.getByText('产品.md'));
  expect(reports).toHaveLength(1);
  expect(window.location.hash).toBe('#/file');
  subscription.remove();
});
