/*
 * Runs the wiki and document readers against a test service, where faults make single reads fail.
 * Each test signs in before it renders, since the components load their data from that service.
 * Reloads are then set off in the ways a user would meet them: a new refreshToken, a return to the
 * window or the retry button.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { commit } from '../../../../service/knowledge-base/commit';
import { testService } from '../../../../service/testing';
import { loadedData } from '@/core/reading';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { useKbOverview } from '../use-kb-overview';
import { KbDeliverablesPage } from './KbDeliverablesPage';
import { KbWikiPage } from './KbWikiPage';

const service = testService();
const opened = vi.fn<(what: string) => void>();
/**
 * No element is attached to this ref, so its current stays null and the readers' scroll code does
 * nothing in these tests.
 */
const reader = { scrollRef: createRef<HTMLElement>(), onOpenPage: opened, onOpenDeliverable: opened };

function Wiki({ path, refreshToken = 0 }: { path: string; refreshToken?: number }) {
  // Nothing is rendered until the overview has loaded, so the tests have to wait for their first
  // element.
  const nav = loadedData(useKbOverview())?.nav;
  return nav ? (
    <>
      <KbWikiPage
        {...reader}
        {...{ nav, refreshToken }}
        pagePath={path}
        statsSources={0}
        onTitleChange={opened}
      />
      <ToastComponent />
    </>
  ) : null;
}
/**
 * The empty items only affect the cards; the text is still read, because its path is built from
 * the slug.
 */
const Document = ({ slug }: { slug: string }) => (
  <KbDeliverablesPage {...reader} items={[]} slug={slug} company="澜灯" onBack={() => undefined} />
);

test('a page links to neighbours and documents, and stays visible after a failed reload but not after its deletion', async () => {
  service.signIn('complete');
  const path = '/wiki/市场与买家/目标市场.md';
  const { rerender } = render(<Wiki path={path} />, { wrapper: ClientStores });
  await userEvent.click(await screen.findByRole('link', { name: '理想客户画像' }));
  await userEvent.click(screen.getByRole('button', { name: /^下一篇/ }));
  // The same mock receives titles, slugs and paths, so the check looks for one value of each kind
  // and ignores their order.
  expect(opened.mock.calls.flat()).toEqual(
    expect.arrayContaining(['目标市场', 'ideal-customer-profile', '/wiki/市场与买家/德国.md']),
  );
  expect(document.querySelector('#article-body')?.getAttribute('data-page')).toBe(path);

  // Added after the first load and limited to one request, so it hits the reload caused by the new
  // token.
  service.faults.add({ path: '/kb/read', status: 500, times: 1 });
  rerender(<Wiki path={path} refreshToken={1} />);
  await screen.findByText('未能更新，显示的是上次的内容');
  // This is the toast, as opposed to the notice in the article above. It appears because the token
  // has changed from 0 to 1 since mounting.
  await screen.findByText('更新失败，稍后重试');
  screen.getByText(/占出口额的 68%/);

  // A 404 is the one failure for which useKbPage drops the loaded text.
  service.faults.add({ path: '/kb/read', status: 404, times: 1 });
  rerender(<Wiki path={path} refreshToken={2} />);
  await waitFor(() => expect(screen.queryByText(/占出口额的 68%/)).toBeNull());
});

test('reloads a page when the user returns to the window', async () => {
  service.signIn('complete');
  const path = '/wiki/市场与买家/目标市场.md';
  render(<Wiki path={path} />, { wrapper: ClientStores });
  await screen.findByText(/占出口额的 68%/);
  const changes = [{ path, content: '# 目标市场\n\n先做西班牙。' }];
  // Changes the page in the service while refreshToken stays the same, so the new text can only
  // arrive through the reload on return.
  commit(service.world, ACCOUNTS.complete.user_id, { kind: 'file_update', summary: '', changes });
  // Puts the clock 600,000 ms, or ten minutes, ahead while the focus event is handled. The spy
  // still calls the real Date.now when the argument is computed.
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000);
  act(() => void window.dispatchEvent(new Event('focus')));
  later.mockRestore();
  await screen.findByText('先做西班牙。');
});

test('offers a retry for a failed document and a build for a missing one', async () => {
  service.signIn('nopoints');
  service.faults.add({ path: '/kb/read', status: 500, times: 1 });
  const { rerender } = render(<Document slug="company-profile" />, { wrapper: ClientStores });
  const again = await screen.findByRole('button', { name: '重试' });
  // A status of 500 must not be taken for an empty document.
  expect(screen.queryByText('这份档案还没有正文')).toBeNull();
  // The fault was used up by the first read, so this one succeeds.
  act(() => again.click());
  await waitFor(() => expect(document.querySelector('#article-body')).not.toBeNull());
  rerender(<Document slug="outreach-strategy" />);
  await screen.findByText('这份档案还没有正文');
});

test('fetches an image whose direct address fails, and shows an error if that fails too', async () => {
  service.signIn('complete');
  const created = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:picture');
  render(<Wiki path="/wiki/产品/主推产品.md" />, { wrapper: ClientStores });
  const pictures = await screen.findAllByRole('img');
  const broken = pictures.find((one) => one.getAttribute('src')?.endsWith('gone'));
  const name = broken?.getAttribute('alt') ?? '';
  // Other pictures may already have created object URLs; clearing the calls makes the count below
  // cover this picture alone.
  created.mockClear();
  fireEvent.error(broken as HTMLElement);
  await waitFor(() => expect(screen.getByAltText(name).getAttribute('src')).toBe('blob:picture'));
  expect(created).toHaveBeenCalledOnce();
  // The picture is looked up again, since its element may have been replaced. This second error
  // hits the blob address, after which the text takes the picture's place.
  fireEvent.error(screen.getByAltText(name));
  screen.getByText(`［图片加载失败］${name}`);
});
