import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { useSharingContext } from '@/team/sharing/store';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { ChatEmptyCasePreviewOverlay } from './ChatEmptyCasePreviewOverlay';

const service = testService({ as: 'complete' });
const calls: string[] = [];

function Shared() {
  const companies = useSharingContext((state) => state.sharingCompanies.length);
  const group = useSharingContext((state) => state.group?.name);
  return <output>{group ? `${group} ${companies}` : '没有案例'}</output>;
}
function draw(sharingHash: string, isMobile = false) {
  const page = (isOpen: boolean) => (
    <>
      <Shared />
      {isOpen ? (
        <ChatEmptyCasePreviewOverlay
          item={{ id: 1, title: '十分钟找到买家', prompt: '帮我找买家', sharingHash }}
          isMobile={isMobile}
          onClose={() => {
            calls.push('close');
            rerender(page(false));
          }}
          onReuse={(prompt) => calls.push(prompt)}
          renderChat={({ name }, sharing, { onReuse }) => (
            <>
              <h1>{name}</h1>
              <button onClick={onReuse}>做同款</button>
              <button onClick={sharing.onOpenSharingProspects}>打开潜客</button>
            </>
          )}
        />
      ) : null}
    </>
  );
  const { rerender } = render(page(true), { wrapper: ClientStores });
}

beforeEach(() => {
  calls.length = 0;
  Toast.getState().message = null;
  vi.spyOn(console, 'error').mockReturnValue();
});

it('shows an example with its companies and passes on its prompt after closing', async () => {
  draw('case+1/lance', true);
  expect(await screen.findByRole('heading', { name: '法国太阳能灯进口商' })).toBeTruthy();
  expect(screen.getByRole('status', { hidden: true }).textContent).toBe('法国太阳能灯进口商 18');
  expect(screen.getByRole('button', { name: '潜客列表' }).textContent).toBe('18');
  await userEvent.click(screen.getByRole('button', { name: '做同款' }));
  expect(calls[0]).toBe('close');
  expect(screen.getByRole('status').textContent).toBe('没有案例');
  await waitFor(() => expect(calls).toEqual(['close', '帮我找买家']));
});

it('reads an example again after a failure and reports a missing one, unless the user has closed the preview', async () => {
  service.faults.add({ path: '/sharing', status: 500, times: 1 });
  draw('case+1/lance');
  fireEvent.keyDown(document.body, { key: 'Escape' });
  fireEvent.keyUp(document.body, { key: 'Escape' });
  expect(calls).toEqual(['close']);
  await waitFor(() => expect(service.requests.some(({ path }) => path === '/sharing')).toBe(true));

  service.faults.add({ path: '/sharing', status: 500, times: 1 });
  draw('case+1/lance');
  await userEvent.click(await screen.findByRole('button', { name: '重试' }));
  expect(await screen.findByRole('heading', { name: '法国太阳能灯进口商' })).toBeTruthy();
  expect(calls).toEqual(['close']);
  cleanup();

  draw('case+gone/lance');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('加载案例失败'));
  expect(calls).toEqual(['close', 'close']);
});

it('on phones offers to load the companies of an example again after a failure', async () => {
  const mend = service.faults.add({ path: '/sharing/prospect-companies', status: 500 });
  draw('case+1/lance', true);
  await userEvent.click(await screen.findByRole('button', { name: '打开潜客' }));
  const retry = await screen.findByRole('button', { name: '重试' });
  mend();
  await userEvent.click(retry);
  await waitFor(() => expect(screen.queryByRole('button', { name: '重试' })).toBeNull());
  expect(screen.getByText('法国太阳能灯进口商 18')).toBeTruthy();
});
