import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { navigationContext } from '@/navigation/navigation-context';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../service/testing';
import { AboutTab } from './AboutTab';
import { avatarError } from './change-avatar';
import { ProfileSettingsModal } from './ProfileSettingsModal';
import { formatCacheSize } from './use-chat-cache';

const service = testService({ as: 'complete' });

test.each([
  [undefined, '0 B'],
  [-1, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [1_048_576, '1.00 MB'],
  [3 * 1024 ** 3, '3.00 GB'],
])('formats %s bytes as %s', (bytes, text) => expect(formatCacheSize(bytes)).toBe(text));

const LIMIT = 5 * 1024 * 1024;
test.each([
  ['image/png', LIMIT, undefined],
  ['image/png', LIMIT + 1, '图片大小不能超过 5MB'],
  ['image/bmp', 1, '请选择图片文件（JPG、PNG、GIF、WebP）'],
  ['', 1, '请选择图片文件（JPG、PNG、GIF、WebP）'],
])('checks a picture of type "%s" with %i bytes: %s', (type, size, obstacle) =>
  expect(avatarError(new File([new Uint8Array(size)], 'me', { type }))).toBe(obstacle),
);

let refreshUser = async (): Promise<unknown> => undefined;
function Reader() {
  refreshUser = navigationContext.useStoreApi().getState().refreshUserInfo;
  return null;
}
const Nickname = () => <output>{navigationContext.useContext(({ userInfo }) => userInfo?.nickname)}</output>;
const dialog = (open: boolean) => (
  <>
    <Reader />
    <Nickname />
    <ProfileSettingsModal open={open} onOpenChange={() => {}} initialTab="profile" />
  </>
);
const nickname = () => screen.getByRole<HTMLInputElement>('textbox', { name: '昵称' });

test('keeps an unsaved nickname after a refresh and after closing the dialog, until it is discarded', async () => {
  startRouter('/chat');
  const { rerender } = render(dialog(true), { wrapper: ClientStores });
  await waitFor(() => expect(nickname().value).toBe('林知远'));
  fireEvent.change(nickname(), { target: { value: '远航' } });
  await refreshUser();
  rerender(dialog(false));
  rerender(dialog(true));
  expect(nickname().value).toBe('远航');
  await userEvent.click(screen.getByText('取消'));
  expect(nickname().value).toBe('林知远');
  expect(service.requests.filter(({ method }) => method === 'PATCH')).toEqual([]);

  // A saved name stays even if the user record cannot be read again.
  service.faults.add({ path: '/user-info/:id', method: 'GET', status: 500 });
  fireEvent.change(nickname(), { target: { value: '远航' } });
  await userEvent.click(screen.getByText('保存'));
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe('远航'));
});

const picture = async () => (await screen.findByRole<HTMLImageElement>('img', { name: '用户头像' })).src;

test('shows a new picture even if the user record cannot be read again', async () => {
  let count = 0;
  URL.createObjectURL = () => `blob:${(count += 1)}`;
  URL.revokeObjectURL = () => undefined;
  startRouter('/chat');
  render(dialog(true), { wrapper: ClientStores });
  expect(await picture()).toBe('blob:1');
  service.faults.add({ path: '/user-info/:id', method: 'GET', status: 500 });
  await userEvent.click(screen.getByRole('button', { name: '更换头像' }));
  const input = document.querySelector('input[type=file]') as HTMLInputElement;
  await userEvent.upload(input, new File(['x'], 'me.png', { type: 'image/png' }));
  await waitFor(async () => expect(await picture()).toBe('blob:2'));
});

test('a delayed save of the nickname does not close another tab', async () => {
  startRouter('/chat');
  const onOpenChange = vi.fn<(open: boolean) => void>();
  render(
    <>
      <Nickname />
      <ProfileSettingsModal open onOpenChange={onOpenChange} initialTab="profile" />
    </>,
    { wrapper: ClientStores },
  );
  await waitFor(() => expect(nickname().value).toBe('林知远'));
  fireEvent.change(nickname(), { target: { value: '远航' } });
  service.faults.add({ path: '/user-info/:id', method: 'PATCH', slow: 200 });
  fireEvent.click(screen.getByText('保存'));
  fireEvent.click(screen.getByRole('tab', { name: '账号与安全' }));
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe('远航'));
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(onOpenChange).not.toHaveBeenCalled();
});

test('measures and clears the chat cache', async () => {
  startRouter('/chat');
  render(<ProfileSettingsModal open onOpenChange={() => {}} initialTab="storage" />, {
    wrapper: ClientStores,
  });
  await screen.findByText('聊天缓存总占用：0 B');
  localStorage.setItem('sw.chat.chat_messages_7', JSON.stringify([{ id: 1, text: 'x'.repeat(600) }]));
  await userEvent.click(screen.getByText('清除聊天缓存'));
  await screen.findByText('清除聊天缓存');
  await waitFor(() => expect(localStorage.getItem('sw.chat.chat_messages_7')).toBeNull());
  expect(screen.queryAllByRole('tab', { selected: true })).toEqual([]);
});

test('does not show versions that could not be read as missing', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Electron/45.0');
  vi.spyOn(console, 'error').mockReturnValue();
  const repair = service.faults.add({ path: '/app-version', status: 500 });
  render(<AboutTab open={[]} onToggle={() => {}} />, { wrapper: ClientStores });
  await screen.findByText('版本信息加载失败');
  repair();
  await userEvent.click(screen.getByRole('button', { name: '重试' }));
  expect(await screen.findAllByText(/^版本 \d/)).not.toEqual([]);
});
