import { act, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { getAgent, patchAgentSchedule, updateAgent } from '@/agents/calls/agents';
import type { AgentPromptSlots } from '@/agents/model/record';
import { useAgentStore } from '@/agents/store';
import { pause } from '@/platform/pause';
import { ToastComponent } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, pressText, user } from '@/testing/user';
import { agents as seededAgents } from '../../../service/agents/seed';
import { requestAs } from '../../../service/ask';
import { testService } from '../../../service/testing';
import AgentPage from './AgentPage';

// Audience 7 is 欧洲灯具买家, 8 北美户外渠道, 10 中东工程照明.
const service = testService({ as: 'complete' });

const inDialog = async () => within(await screen.findByRole('dialog'));

async function openPage(address = '/agent') {
  startRouter(address);
  let store: ReturnType<typeof useAgentStore> | undefined;
  function Page() {
    store = useAgentStore();
    return (
      <>
        <AgentPage />
        <ToastComponent />
      </>
    );
  }
  render(<Page />, { wrapper: ClientStores });
  await screen.findByText('拓展新客群');
  const refresh = () => act(async () => store?.getState().refreshAgents());
  return { refresh, store: store! };
}
const menu = async (name: string, item: string) => {
  await press(`更多操作：${name}`);
  await pressText(item);
};
/** Opens an audience's conditions; returns the field for the selling points. */
const openConditions = async () => {
  await menu('北美户外渠道', '客群配置');
  return (await inDialog()).findByPlaceholderText<HTMLTextAreaElement>(/^1\. 拥有/);
};

test('"back" leads from an audience to the hub', async () => {
  await openPage();
  await press('进入客群 欧洲灯具买家');
  expect(await screen.findByRole('heading', { name: '欧洲灯具买家', level: 1 })).toBeTruthy();
  act(() => navigation.navigate('/agent'));
  expect(await screen.findByText('拓展新客群')).toBeTruthy();
});

test('confirms a run with its price; its card shows the progress even if the list cannot be reloaded', async () => {
  Object.assign(service.world.get(seededAgents).find(({ id }) => id === 10)!.prompt_slots, {
    run: { target_lead_count: 30 },
  });
  await openPage();
  await press('开始找客：中东工程照明');
  const dialog = await inDialog();
  await user.click(await dialog.findByRole('radio', { name: '10 家' }));
  expect(dialog.getByText('500')).toBeTruthy();
  await user.click(dialog.getByRole('switch', { name: /找关键联系人/ }));
  expect(dialog.getByText('200')).toBeTruthy();
  service.faults.add({ path: '/agents', method: 'GET', status: 503 });
  await press('确认找客', dialog);
  expect(await screen.findByText('已开始找客，可在卡片查看进度')).toBeTruthy();
  expect(await screen.findByText('找客中 0/10')).toBeTruthy();
  expect(service.sent('PUT /agents/10')).toEqual([
    { prompt_slots: { contact_policy: { enabled: false } } },
    { prompt_slots: { run: { target_lead_count: 10 } } },
  ]);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('the hub shows a run that was seen in the workspace', async () => {
  await openPage();
  await requestAs(service, 'complete')('POST', '/chats/103/messages?check=false', {
    message: '找 10 家',
    execution_source: 'agent_manual',
  });
  await press('进入客群 欧洲灯具买家');
  expect(await screen.findByText(/^找客中 · 已找到/)).toBeTruthy();
  act(() => navigation.navigate('/agent'));
  expect(await screen.findByText(/^找客中 \d/)).toBeTruthy();
});

const cards = () => screen.getAllByRole('button', { name: /^进入客群/ }).map(({ ariaLabel }) => ariaLabel);

test('does not reorder cards under the pointer when a run starts elsewhere', async () => {
  const { store } = await openPage();
  const before = cards();
  const list = screen.getByRole('list', { name: '客群' });
  await user.hover(list);
  act(() =>
    store.setState(({ agents }) => ({
      agents: agents.map((agent) => ({
        ...agent,
        audience_card: { ...agent.audience_card, is_running: before.at(-1)!.endsWith(agent.name) },
      })),
    })),
  );
  expect(cards()).toEqual(before);
  await user.unhover(list);
  expect(cards()[0]).toBe(before.at(-1));
});

test('saves the last of two quick choices, even if the first request is slower', async () => {
  await openPage();
  await press('开始找客：中东工程照明');
  const contacts = (await inDialog()).getByRole('switch', { name: /找关键联系人/ });
  service.faults.add({ path: '/agents/10', method: 'PUT', slow: 300, times: 1 });
  await user.dblClick(contacts);
  await waitFor(() => expect(service.sent('PUT /agents/10')).toHaveLength(2));
  await act(() => pause(400));
  const { data } = await getAgent<AgentPromptSlots>(10);
  expect(data).toMatchObject({ prompt_slots: { contact_policy: { enabled: true } } });
});

test('shows why a change was refused; shows a saved change even if the list cannot be reloaded', async () => {
  await openPage();
  service.faults.add({
    path: '/agents/:id/schedule',
    method: 'PATCH',
    status: 400,
    error: '现在不能关闭',
    times: 1,
  });
  service.faults.add({ path: '/agents/:id', method: 'DELETE', status: 400, error: '现在不能删除', times: 1 });
  const [autoRun] = await screen.findAllByRole('switch', { name: '关闭自动找客' });
  await user.click(autoRun as HTMLElement);
  expect(await screen.findByText('现在不能关闭')).toBeTruthy();
  expect(screen.getAllByRole('switch', { name: '关闭自动找客' })).toHaveLength(2);
  service.faults.add({ path: '/agents', method: 'GET', status: 500, times: 1 });
  const finish = service.hold('PATCH /agents/7/schedule');
  await user.click(autoRun as HTMLElement);
  expect(autoRun).toHaveProperty('checked', false);
  await user.click(autoRun as HTMLElement);
  finish();
  await waitFor(() => expect(screen.getAllByRole('switch', { name: '关闭自动找客' })).toHaveLength(1));
  await menu('北美户外渠道', '删除客群');
  await press('删除', await inDialog());
  expect(await screen.findByText('现在不能删除')).toBeTruthy();
  expect(screen.getByText('北美户外渠道')).toBeTruthy();
  expect(service.sent('PATCH /agents/7/schedule')).toHaveLength(2);
});

test('unsaved conditions survive a reload, and a retry sends only the failed part', async () => {
  const { refresh } = await openPage();
  const field = await openConditions();
  const sheet = await inDialog();
  await user.type(field, '7 天出样');
  // Another device changes the same audience.
  await updateAgent(8, { description: '变了' });
  await refresh();
  expect(field).toHaveProperty('value', '7 天出样');
  await updateAgent(8, { prompt_slots: { priority: { p1: '手机上改的' } } });
  await patchAgentSchedule(8, { schedule_cron: '0 7 * * 5' });

  await user.click(await sheet.findByRole('switch', { name: '自动运行' }));
  service.faults.add({
    path: '/agents/8/schedule',
    method: 'PATCH',
    status: 400,
    error: '现在不能保存',
    times: 1,
  });
  await press('保存', sheet);
  expect(await screen.findByText('现在不能保存')).toBeTruthy();
  await press('保存', sheet);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  // After the two changes of the other device.
  const [, , ...sent] = service.sent('PUT /agents/8');
  expect(sent).toEqual([{ prompt_slots: { seller: { selling_points: '7 天出样' } } }]);
  // One of the other device, one refused.
  const [, , ...schedules] = service.sent('PATCH /agents/8/schedule');
  expect(schedules).toEqual([{ enabled: false }]);
  // The reopened drawer shows the saved values.
  await menu('北美户外渠道', '客群配置');
  const again = await (await inDialog()).findByRole('switch', { name: '自动运行' });
  expect(again).toHaveProperty('checked', false);
});

test('a save that ends after its drawer was closed opens neither the run dialog nor discarded edits again', async () => {
  await openPage();
  const field = await openConditions();
  const sheet = await inDialog();
  await user.type(field, '7 天出样');
  const finishSaving = service.hold('PUT /agents/8');
  const lists = service.sent('GET /agents').length;
  await press('保存并再找一批', sheet);
  await user.type(field, '，免费');
  await user.click(await sheet.findByRole('switch', { name: '自动运行' }));
  await press('关闭', sheet);
  await press('放弃修改');
  finishSaving();
  await waitFor(() => expect(service.sent('GET /agents').length).toBeGreaterThan(lists));
  await act(() => pause(100));
  expect(screen.queryByText('确认找客')).toBeNull();
  await menu('北美户外渠道', '客群配置');
  expect(await (await inDialog()).findByDisplayValue(/7 天出样$/)).toBeTruthy();
  expect(service.sent('PATCH /agents/8/schedule')).toEqual([]);
});

test('closing the drawer during a save discards only later edits; a failed save restores the others', async () => {
  await openPage();
  const field = await openConditions();
  const edited = `${field.value}7 天出样`;
  await user.type(field, '7 天出样');
  const finishSaving = service.hold('PUT /agents/8');
  service.faults.add({ path: '/agents/8', method: 'PUT', status: 400, error: '现在不能保存', times: 1 });
  await press('保存', await inDialog());
  await press('关闭', await inDialog());
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  // Reopened during the save.
  const reopened = await openConditions();
  expect(reopened.value).toBe(edited);
  await user.type(reopened, '，免费');
  await press('关闭', await inDialog());
  await press('放弃修改');
  finishSaving();
  expect(await screen.findByText('现在不能保存')).toBeTruthy();
  expect((await openConditions()).value).toBe(edited);
});

test('saves neither conditions nor schedule while the stored ones cannot be loaded', async () => {
  await openPage();
  const field = await openConditions();
  const sheet = await inDialog();
  await user.type(field, '7 天出样');
  await user.click(await sheet.findByRole('switch', { name: '自动运行' }));
  let heal = service.faults.add({ path: '/agents/8', method: 'GET', status: 503 });
  await press('保存', sheet);
  expect(await screen.findByText(/没有读到最新情况/)).toBeTruthy();
  expect(service.sent('PUT /agents/8')).toEqual([]);
  heal();
  heal = service.faults.add({ path: '/agents/8/schedule', method: 'GET', status: 503 });
  await press('保存', sheet);
  await waitFor(() => expect(service.sent('PUT /agents/8')).toHaveLength(1));
  await waitFor(() => expect(sheet.getByRole('button', { name: '保存' })).toHaveProperty('disabled', false));
  expect(service.sent('PATCH /agents/8/schedule')).toEqual([]);
  heal();
  await press('保存', sheet);
  await waitFor(() => expect(service.sent('PATCH /agents/8/schedule')).toHaveLength(1));
});

test('restores unsaved conditions after another screen was opened, until they are discarded', async () => {
  await openPage();
  const field = await openConditions();
  const before = field.value;
  await user.type(field, '7 天出样');
  act(() => navigation.navigate('/agent?new=1'));
  await screen.findByRole('heading', { name: '手动填写' });
  act(() => navigation.navigate('/agent'));
  expect((await openConditions()).value).toBe(`${before}7 天出样`);
  await press('关闭', await inDialog());
  await press('放弃修改');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect((await openConditions()).value).toBe(before);
});

test('keeps what was typed during a save that ends on another screen', async () => {
  await openPage();
  const field = await openConditions();
  const sheet = await inDialog();
  await user.type(field, '7 天出样');
  const finishSaving = service.hold('PUT /agents/8');
  await press('保存', sheet);
  await user.type(field, '，免费');
  act(() => navigation.navigate('/agent?new=1'));
  await screen.findByRole('heading', { name: '手动填写' });
  const lists = service.sent('GET /agents').length;
  finishSaving();
  await waitFor(() => expect(service.sent('GET /agents').length).toBeGreaterThan(lists));
  await act(() => pause(100));
  act(() => navigation.navigate('/agent'));
  await menu('北美户外渠道', '客群配置');
  expect(await (await inDialog()).findByDisplayValue(/7 天出样，免费$/)).toBeTruthy();
});

test('automatic runs need a notification channel; a late response closes no other dialog', async () => {
  await openPage();
  const [autoRun] = await screen.findAllByRole('switch', { name: '开启自动找客' });
  await user.click(autoRun as HTMLElement);
  const dialog = await inDialog();
  await press('保存并开启', dialog);
  expect(service.sent('PATCH /agents/10/schedule')).toEqual([]);
  await press('邮件推送', dialog);
  await user.type(await dialog.findByRole('textbox'), 'lin@lanche.example{Enter}');
  const finishSaving = service.hold('PATCH /agents/10/schedule');
  await press('保存并开启', dialog);
  await press('取消', dialog);
  await menu('欧洲灯具买家', '删除客群');
  finishSaving();
  expect(await screen.findByText('自动找客已开启')).toBeTruthy();
  expect((await inDialog()).getByText('删除客群')).toBeTruthy();
});

test('shows validation errors even in a collapsed section', async () => {
  await openPage();
  await menu('北美户外渠道', '客群配置');
  const sheet = await inDialog();
  await press('删除企业微信', sheet);
  await press('自动运行', sheet);
  await press('保存', sheet);
  expect((await sheet.findByRole('alert')).textContent).toBe('请至少配置一种推送方式');
});

test('does not navigate away from another audience when a first run has started', async () => {
  await openPage();
  await press('新建客群');
  await press(/^填入.+表单/);
  service.faults.add({ path: '/agents', method: 'POST', slow: 300, times: 1 });
  await press('开始找客');
  await press('确认找客', await inDialog());
  act(() => navigation.navigate('/agent?task=8'));
  expect(await screen.findByRole('heading', { name: '北美户外渠道', level: 1 })).toBeTruthy();
  await waitFor(() =>
    expect(service.requests.some(({ path }) => /^\/chats\/\d+\/messages$/.test(path))).toBe(true),
  );
  await act(() => pause(100));
  expect(window.location.hash).toBe('#/agent?task=8');
});

test.each([false, true])(
  'shows a first audience created elsewhere on return, unless one is being written here: %s',
  async (isWriting) => {
    const stored = service.world.get(seededAgents);
    service.world.set(seededAgents, []);
    service.faults.add({ path: '/kb/overview', method: 'GET', status: 503 });
    startRouter('/agent');
    render(<AgentPage />, { wrapper: ClientStores });
    const product = await screen.findByPlaceholderText(/例如：/);
    if (isWriting) await userEvent.type(product, '灯');
    service.world.set(seededAgents, stored);
    act(() => void window.dispatchEvent(new Event('focus')));
    if (isWriting) await act(() => pause(500));
    else await screen.findByText('拓展新客群');
    expect(screen.queryAllByText('拓展新客群')).toHaveLength(isWriting ? 0 : 1);
  },
);
