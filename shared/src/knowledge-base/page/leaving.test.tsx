import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { Toast } from '@/platform/toast';
import { openKb } from '../view/navigate';
import KnowledgeBasePage from './KnowledgeBasePage';

const service = testService();
const user = userEvent.setup();
const notice = vi.spyOn(Toast, 'show');
// Several tests wait for the same text.
beforeEach(() => void notice.mockClear());

test('reports a refused name after the user has opened another view', async () => {
  service.signIn('complete');
  startRouter('/knowledge-base');
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: '修改企业名称' }));
  service.faults.add({ path: '/kb/name', slow: 1000, status: 403, body: { error: '名称已被使用' } });
  await user.type(screen.getByRole('textbox', { name: '企业名称' }), '有限公司{Enter}');
  fireEvent.click(screen.getByRole('button', { name: '全部记录' }));
  await waitFor(() => expect(notice.mock.lastCall?.[0]).toMatchObject({ type: 'error' }));
});

test('resets the dialogs for sites also after the user has left the overview with one of them open', async () => {
  service.signIn('complete');
  startRouter('/knowledge-base');
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: '补充资料/网站' }));
  await user.click(await screen.findByRole('checkbox', { name: '取消勾选 old.landeng.example' }));
  await user.click(screen.getByRole('button', { name: '添加来源站点' }));
  await user.type(await screen.findByRole('textbox', { name: '站点网址' }), 'landeng.example{Enter}');
  await screen.findByText(/^这个站已经在库里了/);
  act(() => openKb({ view: 'search' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  act(() => openKb({ view: 'overview' }));
  await user.click(await screen.findByRole('button', { name: '补充资料/网站' }));
  await screen.findByRole('checkbox', { name: '取消勾选 old.landeng.example' });
  await user.click(screen.getByRole('button', { name: '添加来源站点' }));
  await screen.findByRole('textbox', { name: '站点网址' });
  expect(screen.queryByText(/^这个站已经在库里了/)).toBeNull();
});

test('continues an upload after the user has left, and reports its failure', async () => {
  service.signIn('newcomer');
  startRouter('/knowledge-base');
  const { rerender } = render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('radio', { name: '从文件开始' }));
  await user.click(screen.getByTestId('kb-onboarding-upload-drop'));
  await user.click(screen.getByTestId('kb-onboarding-choose-files'));
  const input = document.querySelector('input[type=file]') as HTMLInputElement;
  fireEvent.change(input, { target: { files: [new File(['a'], '画册.txt')] } });
  await screen.findByText(/^已选 1 个文件/);
  service.faults.add({ path: '/kb/uploads', status: 503, times: 1 });
  const refuse = service.hold('POST /kb/uploads');
  await user.click(screen.getByTestId('kb-onboarding-upload-submit'));
  await screen.findByText(/^正在整理 ·/);

  rerender(<p>elsewhere</p>);
  rerender(<KnowledgeBasePage />);
  await screen.findByRole('button', { name: '正在上传…' });
  rerender(<p>elsewhere</p>);
  refuse();
  await waitFor(() => expect(notice.mock.lastCall?.[0]).toMatchObject({ type: 'error' }));
  rerender(<KnowledgeBasePage />);
  await screen.findByText(/^已选 1 个文件/);
});

test('restores the typed address, and the error of a first build that was refused after the user had left', async () => {
  service.signIn('newcomer');
  startRouter('/knowledge-base');
  const { rerender } = render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await user.type(await screen.findByPlaceholderText(/www.example.com/), 'landeng.example');
  rerender(<p>elsewhere</p>);
  rerender(<KnowledgeBasePage />);
  await screen.findByDisplayValue('landeng.example');
  service.faults.add({ path: '/kb/build', status: 503, times: 1 });
  const refuse = service.hold('POST /kb/build');
  await user.click(screen.getByRole('button', { name: '开始整理' }));
  await screen.findByText(/^正在整理 ·/);
  rerender(<p>elsewhere</p>);
  refuse();
  await waitFor(() => expect(notice.mock.lastCall?.[0].text1).toMatch(/^企业档案没有开始整理：/));
  rerender(<KnowledgeBasePage />);
  await screen.findByDisplayValue('landeng.example');
  await screen.findByRole('alert');
});

test('reports a refused site after the user has left the overview', async () => {
  service.signIn('complete');
  startRouter('/knowledge-base');
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: '补充资料/网站' }));
  await user.click(await screen.findByRole('button', { name: '添加来源站点' }));
  const refuse = service.hold('POST /kb/sites');
  await user.type(await screen.findByRole('textbox', { name: '站点网址' }), 'other.example{Enter}');
  act(() => openKb({ view: 'search' }));
  refuse();
  await waitFor(() => expect(notice.mock.lastCall?.[0].text1).toMatch(/^这个站和库里的站点对不上/));
});
