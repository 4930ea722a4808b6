import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { getAgent, patchAgentSchedule, updateAgent } from '@/agents/calls/agents';
import type { AgentPromptSlots } from '@/agents/model/record';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { agents as seededAgents } from '../../../service/agents/seed';
import { requestAs } from '../../../service/ask';
import { testService } from '../../../service/testing';
import AgentPage from './AgentPage';
import { inDialog, openHub, pressInMenu } from './testing/agent-page';

// Audience 7 is 欧洲灯具买家, 8 北美户外渠道, 10 中东工程照明.
const service = testService({ as: 'complete' });

test('"back" leads from an audience to the hub', async () => {
  await openHub();
  await press('进入客群 欧洲灯具买家');
  expect(await screen.findByRole('heading', { name: '欧洲灯具买家', level: 1 })).toBeTruthy();
  act(() => navigation.navigate('/agent'));
  expect(await screen.findByText('拓展新客群')).toBeTruthy();
});

test('confirms a run with its price; its card shows the progress even if the list cannot be reloaded', async () => {
  Object.assign(service.world.get(seededAgents).find(({ id }) => id === 10)!.prompt_slots, {
    run: { target_lead_count: 30 },
  });
  await openHub();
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

test('"重试" of a failed start asks again if the settings were changed since', async () => {
  const store = await openHub();
  const heal = service.faults.add({ path: '/chats/103/stream-status', status: 503 });
  await press('再找一批：欧洲灯具买家');
  await press('确认找客', await inDialog());
  await waitFor(() => expect(Toast.getState().message?.props?.action?.label).toBe('重试'));
  const { onPress } = Toast.getState().message!.props!.action!;
  heal();
  await updateAgent(7, { prompt_slots: { run: { target_lead_count: 5 } } });
  await act(async () => store.getState().refreshAgents());
  act(onPress);
  expect(await (await inDialog()).findByRole('radio', { name: '5 家', checked: true })).toBeTruthy();
  expect(service.sent('POST /chats/103/messages')).toEqual([]);
});

test('the hub shows a run that was seen in the workspace', async () => {
  await openHub();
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
  const store = await openHub();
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
  await openHub();
  await press('开始找客：中东工程照明');
  const contacts = (await inDialog()).getByRole('switch', { name: /找关键联系人/ });
  service.faults.add({ path: '/agents/10', method: 'PUT', slow: 300, times: 1 });
  await user.dblClick(contacts);
  await waitFor(() => expect(service.sent('PUT /agents/10')).toHaveLength(2));
  await act(() => pause(400));
  const { data } = await getAgent<AgentPromptSlots>(10);
  expect(data).toMatchObject({ prompt_slots: { contact_policy: { enabled: true } } });
});

const switchesOn = () => screen.getAllByRole('switch', { name: '关闭自动找客' });

test('shows why automatic runs stay on, and turns them off even if the list cannot be reloaded', async () => {
  await openHub();
  const path = '/agents/:id/schedule';
  service.faults.add({ path, method: 'PATCH', status: 400, error: '现在不能关闭', times: 1 });
  const [autoRun] = await waitFor(switchesOn);
  await user.click(autoRun!);
  expect(await screen.findByText('现在不能关闭')).toBeTruthy();
  expect(switchesOn()).toHaveLength(2);

  service.faults.add({ path: '/agents', method: 'GET', status: 500, times: 1 });
  const finishSaving = service.hold('PATCH /agents/7/schedule');
  await user.click(autoRun!);
  expect(autoRun).toHaveProperty('checked', false);
  // Ignored during the save.
  await user.click(autoRun!);
  finishSaving();
  await waitFor(() => expect(switchesOn()).toHaveLength(1));
  expect(service.sent('PATCH /agents/7/schedule')).toHaveLength(2);
});

test('keeps an audience whose deletion was refused, and shows why', async () => {
  await openHub();
  service.faults.add({ path: '/agents/:id', method: 'DELETE', status: 400, error: '现在不能删除' });
  await pressInMenu('北美户外渠道', '删除客群');
  await press('删除', await inDialog());
  expect(await screen.findByText('现在不能删除')).toBeTruthy();
  expect(screen.getByText('北美户外渠道')).toBeTruthy();
});

test('automatic runs need a notification channel and are limited; a late response closes no other dialog', async () => {
  await openHub();
  const [autoRun] = await screen.findAllByRole('switch', { name: '开启自动找客' });
  await user.click(autoRun as HTMLElement);
  const dialog = await inDialog();
  await press('保存并开启', dialog);
  expect(service.sent('PATCH /agents/10/schedule')).toEqual([]);
  await press('邮件推送', dialog);
  await user.type(await dialog.findByRole('textbox'), 'lin@lanche.example{Enter}');
  // Two audiences run automatically already.
  await press('保存并开启', dialog);
  expect(await screen.findByText('自动运行已达上限：高级版会员最多可开启 2 个')).toBeTruthy();
  await patchAgentSchedule(8, { enabled: false });
  const finishSaving = service.hold('PATCH /agents/10/schedule');
  await press('保存并开启', dialog);
  await press('取消', dialog);
  await pressInMenu('欧洲灯具买家', '删除客群');
  finishSaving();
  expect(await screen.findByText('自动找客已开启')).toBeTruthy();
  expect((await inDialog()).getByText('删除客群')).toBeTruthy();
});

test('does not navigate away from another audience when a first run has started', async () => {
  await openHub();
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
