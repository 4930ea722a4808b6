import { act, cleanup, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Platform } from '@/platform/platform';
import { Toast } from '@/platform/toast';
import { agents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { createAgent } from '../calls/agents';
import { parkedForms } from './forms';
import { renderAgentStore, runAction } from '../testing/agent-store';

const service = testService({ as: 'complete' });
const scheduleFault = { path: '/agents/7/schedule', status: 500, times: 1 } as const;
/** Everything that a new agent needs, except its name. */
const POLAND = {
  seller: { company_name: '澜策照明', main_products: 'LED' },
  icp: {
    countries: '波兰',
    company_types: ['进口商'],
    headcount_ranges: ['1-10'],
    purchased_products: 'LED',
  },
};
const rename = (now: Awaited<ReturnType<typeof renderAgentStore>>, name: string) =>
  act(() => now().updateForm({ name }));

test('does not overwrite a schedule that failed to load, and can reload it', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().refreshAgents());
  const heal = service.faults.add({ path: '/agents/7/schedule', method: 'GET', status: 500 });
  await runAction(() => current().editAgent(7));
  expect(current().editor?.values.schedule).toBeNull();
  rename(current, '南欧灯具买家');
  expect(await runAction(() => current().saveForm())).toBe(7);
  expect(current().agents.find(({ id }) => id === 7)?.name).toBe('南欧灯具买家');
  expect(service.sent('PUT /agents/7')).toMatchObject([{ name: '南欧灯具买家' }]);
  expect(service.sent('PATCH /agents/7/schedule')).toEqual([]);
  heal();

  service.faults.add({ path: '/agents/7', status: 403, times: 1 });
  expect(await runAction(() => current().editAgent(7))).toBe(false);
  expect(Toast.getState().message?.type).toBe('error');
  service.faults.add({ ...scheduleFault, method: 'GET', times: 2 });
  await runAction(() => current().editAgent(7));
  await runAction(() => current().retrySchedule());
  expect(current().editor).toMatchObject({ isScheduleLoading: false, values: { schedule: null } });
  await runAction(() => current().retrySchedule());
  expect(current().editor?.values.schedule).toMatchObject({ schedule_cron: '0 9 * * *' });
});

test('opens the last of two agents opened in quick succession; a running save still applies to its own agent', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  act(() => current().updateForm({ description: '新的说明' }));
  const saving = current().saveForm();
  await runAction(() => Promise.all([current().editAgent(7), current().editAgent(8)]));
  await runAction(() => saving);
  expect(current().editor).toMatchObject({ recordId: 8, values: { form: { name: '北美户外渠道' } } });
  expect(service.sent('PUT /agents/7')).toMatchObject([{ description: '新的说明' }]);

  service.faults.add({ path: '/agents/10', slow: 300, times: 1 });
  const slow = current().editAgent(10);
  await expect.poll(() => service.sent('GET /agents/10')).toHaveLength(1);
  await runAction(() => current().editAgent(7));
  await runAction(() => slow);
  expect(current().editor?.recordId).toBe(7);
});

test('keeps edits made while a save is in progress', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  rename(current, '一');
  const saving = current().saveForm();
  rename(current, '一二');
  await runAction(() => saving);
  expect(current().editor).toMatchObject({
    values: { form: { name: '一二' } },
    saved: { form: { name: '一' } },
  });
  await runAction(() => current().saveForm());
  expect(current().editor).toBeNull();
  expect(service.sent('PUT /agents/7').at(-1)).toMatchObject({ name: '一二' });
});

test.each(['一', '一二'])(
  'closing a form during its save discards only later edits, even if the save fails: %s',
  async (last) => {
    const current = await renderAgentStore();
    await runAction(() => current().editAgent(7));
    rename(current, '一');
    service.faults.add({ path: '/agents/7', method: 'PUT', status: 403 });
    const finishSaving = service.hold('PUT /agents/7');
    const saving = current().saveForm();
    rename(current, last);
    await runAction(() => current().closeForm());
    expect(current().editor).toBeNull();
    finishSaving();
    await runAction(() => saving);
    await runAction(() => current().editAgent(7));
    expect(current().editor?.values.form.name).toBe('一');
  },
);

test('a save does not revert changes that another device has made to the agent or its schedule', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  const agent = service.world.get(agents).find(({ id }) => id === 7)!;
  Object.assign(agent, { description: '手机上改的', schedule_enabled: false });
  rename(current, '南欧灯具买家');
  await runAction(() => current().saveForm());
  expect(agent).toMatchObject({ name: '南欧灯具买家', description: '手机上改的', schedule_enabled: false });
});

test.each(['/agents/7', '/agents/7/schedule'])(
  'saves nothing while %s cannot be loaded; "重试" saves the edits',
  async (path) => {
    const current = await renderAgentStore();
    await runAction(() => current().editAgent(7));
    rename(current, '南欧灯具买家');
    const heal = service.faults.add({ path, method: 'GET', status: 503 });
    expect(await runAction(() => current().saveForm())).toBeNull();
    expect(service.sent('PUT /agents/7')).toEqual([]);
    expect(current().editor?.values.form.name).toBe('南欧灯具买家');
    heal();
    const agent = service.world.get(agents).find(({ id }) => id === 7)!;
    agent.description = '手机上改的';
    act(() => Toast.getState().message?.props?.action?.onPress());
    await waitFor(() => expect(current().editor).toBeNull());
    expect(agent).toMatchObject({ name: '南欧灯具买家', description: '手机上改的' });
  },
);

test('after a lost response the next save updates the created agent instead of creating another', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().openNewForm());
  act(() => current().updateForm({ name: '波兰买家', prompt_slots: POLAND }));
  const sent = current().editor!.values.form;
  service.faults.add({ path: '/agents', method: 'POST', offline: true, times: 1 });
  expect(await runAction(() => current().saveForm())).toBeNull();
  // The service has created it although the response was lost.
  await createAgent(sent);
  rename(current, '波兰灯具买家');
  service.faults.add({ path: '/agents/:id', method: 'PUT', status: 500, times: 1 });
  expect(await runAction(() => current().saveForm())).toBeNull();
  expect(await runAction(() => current().saveForm())).toBeTypeOf('number');
  expect(current().agents).toMatchObject([{ name: '波兰灯具买家' }]);
  expect(service.world.get(agents).filter(({ name }) => name.startsWith('波兰'))).toMatchObject([
    { name: '波兰灯具买家' },
  ]);
});

test('restores unsaved edits when the agent is reopened, until they are discarded', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  rename(current, '写到一半');
  await runAction(() => current().editAgent(8));
  expect(current().editor?.recordId).toBe(8);
  // Another device changes the agent meanwhile.
  service.world.get(agents).find(({ id }) => id === 7)!.description = '手机上改的';
  await runAction(() => current().editAgent(7));
  expect(current().editor?.values.form.name).toBe('写到一半');
  await waitFor(() => expect(current().editor?.values.form.description).toBe('手机上改的'));
  expect(current().editor?.values.form.name).toBe('写到一半');
  await runAction(() => current().closeForm());
  await runAction(() => current().editAgent(7));
  expect(current().editor?.values.form.name).toBe('欧洲灯具买家');

  await runAction(() => current().openNewForm());
  rename(current, '新的买家');
  await runAction(() => current().editAgent(7));
  await runAction(() => current().openNewForm());
  expect(current().editor?.values.form.name).toBe('新的买家');
  await runAction(() => current().closeForm());
  expect(parkedForms.size).toBe(0);
});

/** Closing parks the form in memory, which a restart clears; only the edits on the device remain. */
async function close() {
  cleanup();
  await waitFor(() => expect(parkedForms.size).toBe(1));
  window.dispatchEvent(new Event('pagehide'));
}
test('restores unsaved edits after a restart, on top of newer stored values', async () => {
  let current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  act(() => current().updateForm({ prompt_slots: { seller: { selling_points: '7 天出样' } } }));
  const loaded = current().editor!.values.schedule!;
  act(() => current().updateScheduleForm({ ...loaded, schedule_cron: '0 7 * * 5' }));
  await close();
  const agent = service.world.get(agents).find(({ id }) => id === 7);
  if (agent) agent.name = '南欧灯具买家';
  current = await renderAgentStore();
  service.faults.add({ ...scheduleFault, method: 'GET' });
  await runAction(() => current().editAgent(7));
  expect(current().editor?.values.schedule).toBeNull();
  await runAction(() => current().retrySchedule());
  expect(current().editor?.values.schedule).toMatchObject({ schedule_cron: '0 7 * * 5' });
  expect(current().editor?.values.form).toMatchObject({
    name: '南欧灯具买家',
    prompt_slots: { seller: { selling_points: '7 天出样' } },
  });
  expect(current().editor?.saved.form.prompt_slots.seller?.selling_points).not.toBe('7 天出样');
});

test('saves restored edits to a schedule that failed to load', async () => {
  let current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  const loaded = current().editor!.values.schedule!;
  act(() => current().updateScheduleForm({ ...loaded, schedule_cron: '0 7 * * 5' }));
  await close();
  current = await renderAgentStore();
  service.faults.add({ ...scheduleFault, method: 'GET' });
  await runAction(() => current().editAgent(7));
  expect(await runAction(() => current().saveForm())).toBe(7);
  expect(service.sent('PATCH /agents/7/schedule')).toMatchObject([{ schedule_cron: '0 7 * * 5' }]);
});

test('creates the agent before its schedule; if the schedule is invalid, the next save updates the same agent', async () => {
  // Makes room for another agent with automatic runs.
  service.world.get(agents).find(({ id }) => id === 8)!.schedule_enabled = false;
  const current = await renderAgentStore();
  await runAction(() => current().refreshAgents());
  await runAction(() => current().openNewForm());
  expect(await runAction(() => current().saveForm())).toBeNull();
  expect(current().editor?.formSubmitAttempted).toBe(true);
  expect(service.sent('POST /agents')).toEqual([]);

  act(() => {
    current().updateForm({
      name: ' 波兰买家 ',
      prompt_slots: POLAND,
    });
    current().updateScheduleForm({ ...current().editor!.values.schedule!, enabled: true });
  });
  expect(await runAction(() => current().saveForm())).toBeNull();
  const [created] = current().agents;
  expect(created?.name).toBe('波兰买家');
  expect(current().editor).toMatchObject({ recordId: created?.id });
  expect(current().editor?.scheduleSubmitAttempted).toBe(true);
  expect(Toast.getState().message?.type).toBe('error');

  act(() => {
    const form = current().editor!.values.schedule!;
    const channels = { notify_email_enabled: true, notify_email: 'a@x.cn' };
    current().updateScheduleForm({ ...form, notification: { ...form.notification, ...channels } });
  });
  expect(await runAction(() => current().saveForm())).toBe(created?.id);
  expect(service.sent('POST /agents')).toHaveLength(1);
  expect(current().agents.find(({ id }) => id === created?.id)?.schedule_enabled).toBe(true);
  expect(current().editor).toBeNull();
});

test('on phones, automatic runs need no mail or WeCom, as the phone shows their results', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  const { schedule } = current().editor!.values;
  const notification = {
    ...schedule!.notification,
    notify_email_enabled: false,
    notify_wecom_enabled: false,
  };
  act(() => current().updateScheduleForm({ ...schedule!, enabled: true, notification }));
  expect(await runAction(() => current().saveForm())).toBeNull();
  const phone = vi.spyOn(Platform, 'OS', 'get').mockReturnValue('ios');
  expect(await runAction(() => current().saveForm())).toBe(7);
  phone.mockRestore();
});

test('tells that a new agent was created without its schedule', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().openNewForm());
  act(() => current().updateForm({ name: '波兰买家', prompt_slots: POLAND }));
  service.faults.add({ path: '/agents/:id/schedule', method: 'PUT', status: 400, times: 1 });
  expect(await runAction(() => current().saveForm())).toBeNull();
  expect(Toast.getState().message?.text1).toBe('获客任务已创建，但自动运行设置未保存，请重试');
});

test('removes a deleted agent and its form even if the list cannot be reloaded', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().refreshAgents());
  await runAction(() => current().editAgent(8));
  service.faults.add({ path: '/agents/8', method: 'DELETE', status: 403, times: 1 });
  expect(await runAction(() => current().deleteAgent(8))).toBe(false);
  expect(Toast.getState().message?.type).toBe('error');
  expect(current().agents).toHaveLength(3);
  expect(current().editor?.recordId).toBe(8);
  service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  expect(await runAction(() => current().deleteAgent(8))).toBe(true);
  await runAction(() => current().refreshAgents());
  expect(current().agents.map(({ id }) => id)).toEqual([10, 7]);
  expect(current().editor).toBeNull();
});

test('a failed save leaves the form unchanged, and the next one saves it', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().editAgent(7));
  rename(current, '新名字');
  service.faults.add({ path: '/agents/7', method: 'PUT', status: 500, times: 1 });
  expect(await runAction(() => current().saveForm())).toBeNull();
  expect(Toast.getState().message?.type).toBe('error');
  expect(current().editor).toMatchObject({ values: { form: { name: '新名字' } }, saving: null });
  // The agent is saved before its schedule; the next save sends the schedule again.
  const stored = current().editor!.values.schedule!;
  act(() => current().updateScheduleForm({ ...stored, schedule_cron: '0 8 * * *' }));
  service.faults.add({ ...scheduleFault, method: 'PATCH' });
  Toast.hide();
  expect(await runAction(() => current().saveForm())).toBeNull();
  expect(Toast.getState()).toMatchObject({ visible: true, message: { type: 'error' } });
  expect(await runAction(() => current().saveForm())).toBe(7);
  expect(current().editor).toBeNull();
});

test('creates an audience without empty fields and puts it first in the list', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().refreshAgents());
  const input = {
    name: ' 北欧露营 ',
    product: '露营灯',
    countries: ['挪威', '瑞典'],
    companyTypes: ['进口商'],
    extraDescription: ' ',
    priorityRules: { p1: '近期进口', p2: '' },
    targetTitles: ['采购经理', ' '],
  };
  const created = await runAction(() => current().createAudience(input, 'start'));
  expect(current().agents[0]).toMatchObject({ id: created?.id, name: '北欧露营' });
  expect(service.sent('POST /agents')).toEqual([
    {
      agent_type: 'acquisition',
      name: '北欧露营',
      description: '',
      avatar_url: null,
      audience_locked: true,
      prompt_slots: {
        seller: { main_products: '露营灯' },
        icp: { countries: '挪威、瑞典', company_types: ['进口商'] },
        priority: { p1: '近期进口' },
        contact_policy: { enabled: true, target_titles: ['采购经理'] },
      },
    },
  ]);
});
