import { act, screen, waitFor, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { patchAgentSchedule, updateAgent } from '@/agents/calls/agents';
import type { AgentPromptSlots } from '@/agents/model/record';
import { pause } from '@/platform/pause';
import { navigation } from '@/routing/navigation';
import { press, user } from '@/testing/user';
import { agents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { inDialog, openHub, pressInMenu } from '../testing/agent-page';

const service = testService({ as: 'complete' });

/** Opens the conditions of audience 8; returns the field for the selling points. */
const openConditions = async () => {
  await pressInMenu('北美户外渠道', '客群配置');
  return (await inDialog()).findByPlaceholderText<HTMLTextAreaElement>(/^1\. 拥有/);
};

test('unsaved conditions survive a reload, and a retry sends only the failed part', async () => {
  const store = await openHub();
  const field = await openConditions();
  const sheet = await inDialog();
  await user.type(field, '7 天出样');
  // Another device changes the same audience.
  await updateAgent(8, { description: '变了' });
  await act(async () => store.getState().refreshAgents());
  expect(field).toHaveProperty('value', '7 天出样');
  await updateAgent(8, { prompt_slots: { priority: { p1: '手机上改的' } } });
  await patchAgentSchedule(8, { schedule_cron: '0 7 * * 5' });

  await user.click(await sheet.findByRole('switch', { name: '自动运行' }));
  const path = '/agents/8/schedule';
  service.faults.add({ path, method: 'PATCH', status: 400, error: '现在不能保存', times: 1 });
  await press('保存', sheet);
  expect(await screen.findByText('现在不能保存')).toBeTruthy();
  await press('保存', sheet);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  // The first two are from the other device.
  expect(service.sent('PUT /agents/8').slice(2)).toEqual([
    { prompt_slots: { seller: { selling_points: '7 天出样' } } },
  ]);
  // The first is from the other device, the second was refused.
  expect(service.sent('PATCH /agents/8/schedule').slice(2)).toEqual([{ enabled: false }]);
  // The card and the reopened drawer show the saved values.
  expect(screen.getAllByRole('switch', { name: '关闭自动找客' })).toHaveLength(1);
  await pressInMenu('北美户外渠道', '客群配置');
  const again = await (await inDialog()).findByRole('switch', { name: '自动运行' });
  expect(again).toHaveProperty('checked', false);
});

test('a save that ends after its drawer was closed opens neither the run dialog nor discarded edits again', async () => {
  await openHub();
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
  await pressInMenu('北美户外渠道', '客群配置');
  expect(await (await inDialog()).findByDisplayValue(/7 天出样$/)).toBeTruthy();
  expect(service.sent('PATCH /agents/8/schedule')).toEqual([]);
});

test('closing the drawer during a save discards only later edits; a failed save restores the others', async () => {
  await openHub();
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
  await openHub();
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
  await openHub();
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
  await openHub();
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
  await pressInMenu('北美户外渠道', '客群配置');
  expect(await (await inDialog()).findByDisplayValue(/7 天出样，免费$/)).toBeTruthy();
});

test('scrolls to the error that prevents saving, even in a collapsed section below other errors', async () => {
  const scroll = vi.fn<() => void>();
  Element.prototype.scrollIntoView = scroll;
  const { icp } = service.world.get(agents).find(({ id }) => id === 8)!.prompt_slots as AgentPromptSlots;
  // An audience can be created without it.
  delete icp!.purchased_products;
  await openHub();
  await pressInMenu('北美户外渠道', '客群配置');
  const sheet = await inDialog();
  await press('删除企业微信', sheet);
  await press('自动运行', sheet);
  await press('保存', sheet);
  const error = await sheet.findByText('请至少配置一种推送方式');
  expect(sheet.getAllByRole('alert')[0]).not.toBe(error);
  await waitFor(() => expect(scroll.mock.contexts[0]).toBe(error));
});

test('the number of companies that the form shows is an unsaved change, but closing does not ask', async () => {
  await openHub();
  await pressInMenu('欧洲灯具买家', '客群配置');
  await (await inDialog()).findByRole('radio', { name: '10条', checked: true });
  await press('关闭', await inDialog());
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await pressInMenu('欧洲灯具买家', '客群配置');
  await press('保存', await inDialog());
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(service.sent('PUT /agents/7')).toEqual([{ prompt_slots: { run: { target_lead_count: 10 } } }]);
});

test('automatic runs are turned on with the number of companies that the form shows', async () => {
  await patchAgentSchedule(7, { enabled: false });
  await openHub();
  const card = screen.getByRole('heading', { name: '欧洲灯具买家' }).closest('li')!;
  await user.click(within(card).getByRole('switch', { name: '开启自动找客' }));
  service.faults.add({ path: '/agents/7', method: 'PUT', status: 400, error: '现在不能保存', times: 1 });
  await press('保存并开启', await inDialog());
  expect(await screen.findByText('现在不能保存')).toBeTruthy();
  // The first is from this test.
  expect(service.sent('PATCH /agents/7/schedule')).toHaveLength(1);
  await press('保存并开启', await inDialog());
  await waitFor(() => expect(service.sent('PATCH /agents/7/schedule')).toHaveLength(2));
  expect(service.world.get(agents).find(({ id }) => id === 7)?.prompt_slots).toMatchObject({
    run: { target_lead_count: 10 },
  });
});
