import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { Toast } from '@/platform/toast';
import { press, user } from '@/testing/user';
import { buildKnowledgeBase, getKnowledgeBasePage, rebuildKnowledgeBase } from '../api/client';
import KnowledgeBasePage from './KnowledgeBasePage';

const service = testService();

function open(as: Parameters<typeof service.signIn>[0], route = '/knowledge-base') {
  service.signIn(as);
  startRouter(route);
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
}
const dialog = (name: string) => screen.findByRole('dialog', { name });

test('verifies, confirms and adds a site, and keeps deselected sites deselected', async () => {
  open('complete');
  await press('补充资料/网站');
  await user.click(await screen.findByRole('checkbox', { name: '取消勾选 old.landeng.example' }));
  await press('添加来源站点');
  const addressDialog = await dialog('添加来源站点');
  const field = within(addressDialog).getByRole('textbox', { name: '站点网址' });
  for (const [address, text] of [
    ['http://www.landeng.example/', '这个站已经在库里了（www 和裸域算同一个站）'],
    ['unreachable.example', '这个网址打不开，检查一下是否可访问'],
    ['other.example', '这个站和库里的站点对不上，换个网址试试，或者提交人工复核'],
    ['nowhere', '这个网址不能用，检查一下是不是填完整了'],
  ] as const) {
    await user.clear(field);
    await user.type(field, `${address}{Enter}`);
    expect(await screen.findByText(text)).toBeTruthy();
  }
  expect(service.sent('POST /kb/sites')).toHaveLength(3);

  await user.clear(field);
  await user.type(field, 'confirm.example{Enter}');
  const question = await dialog('确认是同一家公司吗');
  // Only a new dialog ignores repeated presses.
  expect(question).not.toBe(addressDialog);
  await press('取消', within(question));
  await press('添加来源站点');
  await user.type(await screen.findByRole('textbox', { name: '站点网址' }), 'confirm.example{Enter}');
  await dialog('确认是同一家公司吗');
  expect(service.sent('POST /kb/sites')).toHaveLength(5);
  expect(screen.getByText('来自 https://confirm.example/about')).toBeTruthy();
  await press('确认添加');
  expect(await screen.findByRole('checkbox', { name: '取消勾选 confirm.example' })).toBeTruthy();
  expect(screen.getByRole('checkbox', { name: '勾选 old.landeng.example' })).toBeTruthy();
  await press('开始补充');
  await waitFor(() =>
    expect(service.sent('POST /kb/build')).toEqual([
      {
        urls: ['https://landeng.example', 'https://shop.landeng.example', 'https://confirm.example'],
        maxPages: 24,
      },
    ]),
  );
});

test('keeps the typed address after a lost session', async () => {
  open('complete');
  await press('补充资料/网站');
  await press('添加来源站点');
  service.faults.add({ path: '/kb/sites', method: 'POST', status: 401 });
  await user.type(await screen.findByRole('textbox', { name: '站点网址' }), 'shop2。example{Enter}');
  await screen.findByText('这次没加上，稍后再试一次');
  expect(screen.getByRole('textbox', { name: '站点网址' })).toHaveProperty('value', 'shop2.example');
});

test('keeps a refused address in its field with the reason', async () => {
  open('newcomer');
  const field = await screen.findByRole('textbox', { name: '你们的官网（必填）' });
  await press('开始整理');
  expect(await screen.findByText('请填写要构建的官网地址')).toBeTruthy();
  await user.type(field, 'unreachable.example{Enter}');
  expect(await screen.findByText(/^这些网站都没能加入企业档案.*这个网址打不开/)).toBeTruthy();
  expect(screen.getByRole('textbox', { name: '你们的官网（必填）' })).toHaveProperty(
    'value',
    'unreachable.example',
  );
});

test('shows the knowledge base that another device has built, with the reason for the refusal', async () => {
  const notice = vi.spyOn(Toast, 'show');
  open('newcomer');
  const field = await screen.findByRole('textbox', { name: '你们的官网（必填）' });
  await buildKnowledgeBase('acme.example');
  service.clock.advance(600_000);
  await user.type(field, 'other.example{Enter}');
  await screen.findByRole('button', { name: '补充资料/网站' });
  await waitFor(() =>
    expect(notice.mock.lastCall?.[0].text1).toMatch(/^当前账号已绑定 https:\/\/acme\.example/),
  );
});

test('shows a failed first build from files in the upload form', async () => {
  service.faults.add({
    path: '/kb/overview',
    body: { data: { latestTask: { taskId: '1', status: 'failed', mode: 'enrich' } } },
  });
  open('newcomer');
  expect(await screen.findByText('整理失败，请重试')).toBeTruthy();
  expect(screen.getByRole('button', { name: '用这些文件建库' })).toHaveProperty('disabled', true);
});

test('selected files do not show the failure of an earlier build', async () => {
  const latestTask = { taskId: '1', status: 'failed', mode: 'enrich', message: '文件打不开' };
  service.faults.add({ path: '/kb/overview', body: { data: { latestTask } } });
  open('newcomer');
  await screen.findByText('文件打不开');
  await user.click(screen.getByTestId('kb-onboarding-upload-drop'));
  await user.click(screen.getByTestId('kb-onboarding-choose-files'));
  const input = document.querySelector('input[type=file]') as HTMLInputElement;
  fireEvent.change(input, { target: { files: [new File(['a'], '画册.txt')] } });
  await screen.findByText(/^已选 1 个文件/);
  expect(screen.queryByText('文件打不开')).toBeNull();

  // The files are accepted, but no build starts.
  service.faults.add({ path: '/kb/enrich', body: { data: {} } });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], shouldAdvanceTime: true });
  fireEvent.click(screen.getByTestId('kb-onboarding-upload-submit'));
  await screen.findByText(/^正在整理 ·/);
  await vi.advanceTimersByTimeAsync(40_000);
  await screen.findByRole('button', { name: '用这些文件建库' });
  expect(screen.queryByText('文件打不开')).toBeNull();
});

test('names the reason if the state of a build cannot be checked', async () => {
  open('invited');
  const again = await screen.findByRole('button', { name: '重新检查' });
  service.faults.add({ path: '/kb/overview', status: 409, body: { error: '档案正在搬家' } });
  await user.click(again);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('档案正在搬家'));
});

test('explains an empty knowledge base by its failed build', async () => {
  open('password');
  expect((await screen.findByRole('alert')).textContent).toBe(
    '上一次整理没有成功：官网打不开，请检查网址后重试',
  );
});

test('shows the limit for rebuilds that the service returns', async () => {
  open('complete');
  service.faults.add({
    path: '/kb/rebuild',
    method: 'POST',
    status: 429,
    code: 52146,
    details: { resetsAt: new Date(service.clock.now() + 9e6).toISOString() },
  });
  await press('重新构建');
  await user.type(await screen.findByRole('textbox', { name: '要重新构建的官网' }), 'landeng.example');
  await press('开始重新构建');
  expect(await screen.findByText(/^重新构建次数已用完，距下次可用还有/)).toBeTruthy();
});

test('a rebuild that is being submitted cannot be cancelled any more, and its failure is shown in the dialog', async () => {
  open('complete');
  await press('重新构建');
  await user.type(await screen.findByRole('textbox', { name: '要重新构建的官网' }), 'landeng.example');
  service.faults.add({ path: '/kb/rebuild', method: 'POST', status: 503, times: 1 });
  const refuse = service.hold('POST /kb/rebuild');
  fireEvent.click(screen.getByRole('button', { name: '开始重新构建' }));
  expect(screen.getByRole('button', { name: '取消' })).toHaveProperty('disabled', true);
  await user.keyboard('{Escape}');
  fireEvent.click(screen.getByTestId('modal-backdrop'));
  expect(screen.getByRole('dialog', { name: '重新建立企业档案' })).toBeTruthy();
  refuse();
  await screen.findByText('这次没提交成功，稍后再试一次');
  await press('取消');
  expect(screen.queryByRole('dialog', { name: '重新建立企业档案' })).toBeNull();
});

test('reports once that uploaded files contained nothing new, and opens the list of builds', async () => {
  open('complete');
  await press('补充资料/网站');
  const known = await getKnowledgeBasePage('/wiki/公司介绍.md');
  await user.click(await screen.findByRole('radio', { name: '上传资料' }));
  await press('选择文件');
  const input = document.querySelector('input[type=file]') as HTMLInputElement;
  const same = new File([(known.success && known.data.content) || ''], '介绍.md');
  fireEvent.change(input, { target: { files: [same] } });
  await screen.findByText(/^已选 1 个文件/);
  await press('开始补充');
  // The list of builds now contains the task, so it is no longer stored as submitted.
  await press('全部记录');
  await screen.findByText(/^最近 (?!1 次)/);
  await press('企业档案');
  const again = await screen.findByRole('button', { name: '重新检查' });
  service.clock.advance(60_000);
  await user.click(again);
  await waitFor(() => expect(window.location.hash).toBe('#/knowledge-base/builds'));
  await press('企业档案');
  await waitFor(() => expect(window.location.hash).toBe('#/knowledge-base'));
  await press('重新构建');
  expect(window.location.hash).toBe('#/knowledge-base');
});

test('accepts a stored new name after a lost response', async () => {
  open('complete');
  await press('修改企业名称');
  service.faults.add({ path: '/kb/name', cutAfter: 0, times: 1 });
  await user.type(screen.getByRole('textbox', { name: '企业名称' }), '有限公司{Enter}');
  await screen.findByRole('heading', { name: /^宁波澜灯照明有限公司/ });
});

test('rebuilds from the selected files, not from an address typed before', async () => {
  open('complete');
  await press('重新构建');
  await user.type(await screen.findByRole('textbox', { name: '要重新构建的官网' }), 'other.example');
  await user.click(screen.getByRole('radio', { name: '上传文件' }));
  await press('选择文件');
  const input = document.querySelector('input[type=file]') as HTMLInputElement;
  fireEvent.change(input, { target: { files: [new File(['澜灯做灯具'], '介绍.md')] } });
  await screen.findByText(/^已选 1 个文件/);
  await press('开始重新构建');
  await waitFor(() => expect(service.sent('POST /kb/rebuild/upload')).toHaveLength(1));
  expect(service.sent('POST /kb/rebuild')).toEqual([]);
});

test('reloads the open page after a rebuild', async () => {
  service.signIn('complete');
  await rebuildKnowledgeBase('landeng.example');
  open('complete', `/knowledge-base/wiki?path=${encodeURIComponent('/wiki/产品/LED 筒灯.md')}`);
  await screen.findByRole('button', { name: /^正在整理/ });
  await screen.findByRole('heading', { name: 'LD-260' });
  const reads = () => service.sent('GET /kb/read').length;
  const before = reads();
  service.clock.advance(60_000);
  await waitFor(() => expect(reads()).toBe(before + 1));
});

test('the dialog for rebuilds waits for a running upload, and shows why dropped files were refused', async () => {
  open('complete');
  await press('重新构建');
  await user.click(await screen.findByRole('radio', { name: '上传文件' }));
  const locked = {
    isDirectory: true,
    name: '锁定',
    createReader: () => ({ readEntries: (_: unknown, fail: () => void) => fail() }),
  };
  fireEvent.drop(screen.getByRole('button', { name: '选择文件夹' }), {
    dataTransfer: { items: [{ webkitGetAsEntry: () => locked }] },
  });
  await screen.findByText('读取文件夹失败，请重试');
  await press('取消');

  await press('补充资料/网站');
  await user.click(await screen.findByRole('radio', { name: '上传资料' }));
  await press('选择文件');
  const input = document.querySelector('input[type=file]') as HTMLInputElement;
  fireEvent.change(input, { target: { files: [new File(['澜灯做灯具'], '介绍.md')] } });
  await screen.findByText(/^已选 1 个文件/);
  const finishUpload = service.hold('POST /kb/uploads');
  fireEvent.click(screen.getByRole('button', { name: '开始补充' }));
  await user.click(screen.getByRole('radio', { name: '继续读官网' }));
  await press('取消');
  expect(screen.queryByRole('dialog')).toBeNull();
  await press('重新构建');
  await user.click(await screen.findByRole('radio', { name: '上传文件' }));
  expect(screen.getByRole('button', { name: '重新选择' })).toHaveProperty('disabled', true);
  finishUpload();
});

test('a full storage is named in both forms for a first build', async () => {
  service.faults.add({ path: '/kb/quota', body: { data: { exhausted: true } } });
  open('newcomer');
  await screen.findByText('档案空间已用完，暂时不能再整理或补充');
  await user.click(screen.getByRole('radio', { name: '从文件开始' }));
  screen.getByText('档案空间已用完，暂时不能再整理或补充');
});
