import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import { ExternalLinkConfirmContext } from '@/design/controls/external-link';
import { navigation } from '@/routing/navigation';
import {
  toInternalHref,
  isInternalFileLinkHref,
  resolveInternalFilePathFromHref,
  rewriteInternalFileMarkdownLinks,
} from './internal-file-link';
import { provideStoredFiles, type StoredFile } from './stored-files';
import { StreamMarkdownWrapper } from './StreamMarkdownWrapper';

const FILE: StoredFile = { id: 7, key: 'a1/b2/报告.pdf', meta: { file_name: '越南报告.pdf' } };

function createStore(files: StoredFile[], afterRefresh: StoredFile[]) {
  const state = {
    files,
    refreshFiles: vi.fn(async () => afterRefresh),
    onFileSelect: vi.fn(),
    setIsFavoriteMode: vi.fn(),
  };
  provideStoredFiles({ getState: () => state });
  return state;
}

const draw = (mode: 'normal' | 'sharing' = 'normal') =>
  render(
    <StreamMarkdownWrapper content="见[报告](./a1/b2/报告.pdf)" isVerySmallScreen={false} mode={mode} />,
  );
const link = () => screen.getByRole('button', { name: '打开文件 a1/b2/报告.pdf' });

afterEach(() => vi.restoreAllMocks());

test.each([
  ['already listed', [FILE], []],
  ['found after refreshing the list', [], [FILE]],
])('a file link opens the file: %s', async (_, files, afterRefresh) => {
  const navigate = vi.spyOn(navigation, 'navigate').mockImplementation(() => {});
  const state = createStore(files, afterRefresh);
  draw();
  link().focus();
  await userEvent.keyboard('{Enter}');
  await waitFor(() => expect(navigate).toHaveBeenCalledWith('/file'));
  expect(state.onFileSelect).toHaveBeenCalledWith(FILE);
  expect(state.setIsFavoriteMode).toHaveBeenCalledWith(false);
  expect(JSON.parse(sessionStorage.getItem('vostrel:file-focus') ?? '')).toEqual({
    fileId: 7,
    name: '越南报告.pdf',
  });
});

test('a link to a missing file does nothing', async () => {
  const navigate = vi.spyOn(navigation, 'navigate').mockImplementation(() => {});
  const { refreshFiles } = createStore([], []);
  draw();
  await userEvent.click(link());
  await waitFor(() => expect(refreshFiles).toHaveBeenCalledOnce());
  expect(navigate).not.toHaveBeenCalled();
  expect(sessionStorage).toHaveLength(0);
});

test('an address that looks like the key of a file opens the web site if there is no such file', async () => {
  createStore([], []);
  const openExternalUrl = vi.fn();
  render(
    <ExternalLinkConfirmContext value={{ openExternalUrl }}>
      <StreamMarkdownWrapper content="见[目录](acme.example/a/led)" isVerySmallScreen={false} />
    </ExternalLinkConfirmContext>,
  );
  await userEvent.click(screen.getByText('目录'));
  await waitFor(() => expect(openExternalUrl).toHaveBeenCalledExactlyOnceWith('https://acme.example/a/led'));
});

test('on a shared page a file link opens the shared file', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  draw('sharing');
  await userEvent.click(link());
  const address = `http://service.test/w/test/sharing-file?sharing_file_key=${encodeURIComponent(FILE.key ?? '')}`;
  expect(open).toHaveBeenCalledWith(address, '_blank', 'noopener,noreferrer');
});

test('only links to three-part keys become file links', () => {
  const origin = 'https://stored-file.invalid/';
  const rewritten = rewriteInternalFileMarkdownLinks(
    '[a]( /d/2024/r.md ) [b](d/r.md) [c](d/2024/q1/r.md) ![d](d/2024/r.md) [e](https://x.example/a/b) [f](mailto:a/b/c)',
  );
  expect(rewritten).toBe(
    `[a](${origin}d/2024/r.md) [b](d/r.md) [c](d/2024/q1/r.md) ![d](d/2024/r.md) [e](https://x.example/a/b) [f](mailto:a/b/c)`,
  );
  expect(resolveInternalFilePathFromHref(`${origin}a/b/100%.pdf`)).toBe('a/b/100%.pdf');
  expect(resolveInternalFilePathFromHref(toInternalHref('a/b/报价#2?.pdf'))).toBe('a/b/报价#2?.pdf');
  expect(isInternalFileLinkHref('https://stored-file.invalid.evil.example/a/b/c')).toBe(false);
});
