import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { ChatEmptyUrlPreviewOverlay } from './ChatEmptyUrlPreviewOverlay';

testService();
const onClose = vi.fn<() => void>();
const open = (url: string, isMobile = false) =>
  render(<ChatEmptyUrlPreviewOverlay url={url} title="使用指南" isMobile={isMobile} onClose={onClose} />, {
    wrapper: ClientStores,
  });
const cover = () => screen.getByRole('dialog').querySelector('svg[class*=spinner]');

afterEach(() => {
  onClose.mockReset();
  Reflect.deleteProperty(HTMLUnknownElement.prototype, 'loadURL');
});

it.each([
  ['https://lance.example/guide#top', 1],
  ['http://lance.example', 1],
  ['file:///etc/passwd', 0],
  ['javascript:alert(1)', 0],
  ['data:text/html,<p>', 0],
  ['/guide', 0],
  ['https://', 0],
  ['', 0],
])('shows %j in %i frames and can always be closed', async (url, frames) => {
  open(url);
  expect(screen.queryAllByTitle('使用指南')).toHaveLength(frames);
  await userEvent.keyboard('{Escape}');
  await userEvent.click(screen.getByRole('button', { name: '关闭预览' }));
  expect(onClose).toHaveBeenCalledTimes(2);
});

it('shows a spinner until the webview has loaded or failed, and tolerates that the host removes it', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Electron/45.0');
  vi.stubGlobal('hostBridge', { invoke: async () => ({ success: true }), on() {}, removeAllListeners() {} });
  Object.assign(HTMLUnknownElement.prototype, { loadURL() {} });
  const { unmount } = open('https://lance.example/');
  const surface = await waitFor(() => {
    const found = document.querySelector('webview');
    expect(found?.getAttribute('partition')).toBe('persist:url-preview');
    expect(found?.hasAttribute('allowpopups')).toBe(true);
    return found!;
  });
  expect(cover()).toBeTruthy();
  fireEvent(surface, new Event('did-fail-load'));
  expect(cover()).toBeNull();
  fireEvent(surface, new Event('did-start-loading'));
  expect(cover()).toBeTruthy();
  surface.remove();
  unmount();
});
