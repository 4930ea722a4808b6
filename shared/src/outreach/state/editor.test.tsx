import { act, cleanup, render, renderHook, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { hasEdits } from '@/core/forms/record-form';
import { createAgent, patchAgentSchedule } from '@/agents/calls/agents';
import { sendChange } from '@/core/http';
import { EMPTY_SCHEDULE_FORM } from '@/agents/model/schedule';
import { useAuthStore } from '@/core/auth';
import { deepPatch } from '@/platform/deep-patch';
import { Toast, ToastComponent } from '@/platform/toast';
import { useCustomerStore } from '@/prospects/store/store';
import { ClientStores } from '@/testing/client-stores';
import { agents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { agentToOutreachForm, outreachFormToCreateRequest } from '../model/default-form';
import type { OutreachEmailStep } from '../model/email-step';
import type { OutreachForm } from '../model/form';
import { useOutreachContext } from '../store';

const service = testService({ as: 'complete' });
async function open(id = 21) {
  const view = renderHook(() => useOutreachContext(), { wrapper: ClientStores });
  await act(() => view.result.current.loadAgentForEdit(id));
  return () => view.result.current;
}
const storedAgent = () => service.world.get(agents).find(({ id }) => id === 21)!;
/** Returns the running request, so that a test can act before it ends. */
function startSaving(store: Awaited<ReturnType<typeof open>>): Promise<unknown> {
  let saving: Promise<unknown> = Promise.resolve();
  act(() => void (saving = store().saveForm()));
  return saving;
}

test('keeps edits made during a save as unsaved', async () => {
  const store = await open();
  act(() => store().updatePromptSlots({ schedule: { pool_capacity: 30 } }));
  const saving = startSaving(store);
  act(() => store().updateForm({ name: 'Luna 2' }));
  await act(() => saving);
  expect(store().editor).toMatchObject({
    values: { form: { name: 'Luna 2' } },
    saved: { form: { name: 'Luna' } },
  });
  expect(hasEdits(store().editor)).toBe(true);
  expect(store().editor?.saved.form.prompt_slots.schedule.pool_capacity).toBe(30);
});

test('opens the last of two assistants requested in quick succession', async () => {
  const store = await open();
  await act(() => Promise.all([store().loadAgentForEdit(22), store().loadAgentForEdit(23)]));
  await waitFor(() => expect(store().isLoadingDetail).toBe(false));
  expect(store().editor?.values.form.name).toBe('Mara');
});

test('keeps a schedule unsaved after a failure', async () => {
  const store = await open();
  act(() => store().updateScheduleSettings({ notification: { notify_email: 'a@b.example' } }));
  service.faults.add({ path: '/agents/21/schedule', method: 'PATCH', status: 500 });
  await act(() => store().saveForm());
  const { values, saved } = store().editor!;
  expect(values.scheduleSettings.notification.notify_email).toBe('a@b.example');
  expect(saved.scheduleSettings.notification.notify_email).toBeNull();
});

test('keeps the form dirty if only the assistant was saved, not its schedule', async () => {
  const store = await open();
  act(() => store().updatePromptSlots({ schedule: { work_hours: '07:00-12:00' } }));
  service.faults.add({ path: '/agents/21/schedule', method: 'PATCH', status: 500, times: 1 });
  await act(() => store().saveForm());
  expect(hasEdits(store().editor)).toBe(true);
  await act(() => store().saveForm());
  expect(hasEdits(store().editor)).toBe(false);
  expect(storedAgent().schedule_cron).toMatch(/^0 7 /);
});

test('saving the form does not resume an assistant paused elsewhere', async () => {
  const store = await open();
  const agent = storedAgent();
  agent.schedule_enabled = false;
  act(() => store().updateForm({ description: '新的说明' }));
  await act(() => store().saveForm());
  expect(agent).toMatchObject({ description: '新的说明', schedule_enabled: false });
  expect(store().editor?.values.form.prompt_slots.schedule.enabled).toBe(false);
  expect(hasEdits(store().editor)).toBe(false);
});

test('saving keeps an assistant paused even if its schedule is enabled', async () => {
  const agent = storedAgent();
  const paused = deepPatch(agent, { prompt_slots: { schedule: { enabled: false } } });
  service.faults.add({ path: '/agents/21', body: { data: { ...paused, schedule_enabled: true } } });
  const store = await open();
  act(() => store().updateForm({ description: '新的说明' }));
  await act(() => store().saveForm());
  expect(service.sent('PATCH /agents/21/schedule')).toEqual([{ enabled: false }]);
  expect(store().editor?.values.form.prompt_slots.schedule.enabled).toBe(false);
});

test('an open form shows and preserves changes from other devices', async () => {
  const store = await open();
  act(() => store().updateForm({ description: '新的说明' }));
  act(() =>
    store().updateScheduleSettings({ notification: { notify_wecom_webhook_url: 'https://robot.example' } }),
  );
  const agent = storedAgent();
  agent.name = 'Luna 手机';
  await act(() => store().refreshAgent());
  expect(store().editor).toMatchObject({
    values: {
      form: { name: 'Luna 手机', description: '新的说明' },
      scheduleSettings: { notification: { notify_wecom_webhook_url: 'https://robot.example' } },
    },
  });
  await act(() => store().loadAgentForEdit(23));
  agent.name = 'Luna 平板';
  await act(() => store().loadAgentForEdit(21));
  await act(() => store().saveForm());
  expect(agent).toMatchObject({ name: 'Luna 平板', description: '新的说明' });
  expect(hasEdits(store().editor)).toBe(false);
});

test('saving preserves changes made on other devices since the form was opened', async () => {
  const store = await open();
  const agent = storedAgent();
  const changedElsewhere = {
    schedule: { workdays: [6] },
    prospect: { target_profile_description: '手机上写的', targeting: { countries: ['pl'] } },
  };
  agent.name = 'Luna 波兰';
  agent.prompt_slots = deepPatch(agent.prompt_slots, changedElsewhere);
  const { notification: none } = EMPTY_SCHEDULE_FORM;
  const notification = { ...none, notify_email_enabled: true, notify_email: 'phone@lanche.example' };
  await patchAgentSchedule(21, { notification });
  const targeting = { contact_requirements: ['technical'] };
  act(() => store().updatePromptSlots({ email: { quote_previous: false }, prospect: { targeting } }));
  await act(() => store().saveForm());
  expect(agent).toMatchObject({
    name: 'Luna 波兰',
    prompt_slots: { ...changedElsewhere, email: { quote_previous: false } },
  });
  expect(agent.prompt_slots['prospect']).toMatchObject({ targeting });
  expect(service.sent('PATCH /agents/21/schedule').at(-1)).toEqual({ schedule_cron: '0 9 * * 6' });
  expect(store().editor?.values.form.prompt_slots).toMatchObject(changedElsewhere);
});

test('does not replace a section missing from the response with defaults', async () => {
  const store = await open();
  const agent = storedAgent();
  const before = structuredClone(agent.prompt_slots['email']);
  const body = { data: { ...agent, prompt_slots: { ...agent.prompt_slots, email: null } } };
  act(() => store().updateForm({ description: '新的说明' }));
  service.faults.add({ path: '/agents/21', method: 'GET', body, times: 1 });
  await act(() => store().saveForm());
  expect(agent.description).toBe('新的说明');
  expect(agent.prompt_slots['email']).toEqual(before);
});

const mailsOf = ({ prompt_slots }: OutreachForm) => prompt_slots.email.email_designer.steps;
const slotsWith = (steps: OutreachEmailStep[]) => ({ email: { email_designer: { steps } } });
const withNotes = (steps: OutreachEmailStep[], position: number, notes: string) =>
  slotsWith(steps.map((mail, index) => (index === position ? { ...mail, notes } : mail)));
test('merges edits to different mails of a sequence from two devices', async () => {
  const store = await open();
  const agent = storedAgent();
  const mails = () => mailsOf(store().editor!.values.form);
  const saveElsewhere = (position: number, notes: string) => {
    const change = withNotes(mailsOf(agentToOutreachForm(agent)), position, notes);
    agent.prompt_slots = deepPatch(agent.prompt_slots, change);
  };
  const notes = () => mails().map((mail) => mail.notes);

  act(() => store().updatePromptSlots(withNotes(mails(), 1, '这里')));
  saveElsewhere(0, '手机');
  await act(() => store().refreshAgent());
  expect(notes()).toEqual(['手机', '这里', '']);
  saveElsewhere(2, '平板');
  await act(() => store().saveForm());
  expect(notes()).toEqual(['手机', '这里', '平板']);
  expect(hasEdits(store().editor)).toBe(false);

  act(() => store().updatePromptSlots(slotsWith(mails().slice(1))));
  saveElsewhere(1, '手机二');
  await act(() => store().saveForm());
  expect(notes()).toEqual(['手机二', '平板']);
});

test('a save that ends late does not change the assistant opened meanwhile', async () => {
  const store = await open();
  act(() => store().updateForm({ name: 'Luna 2' }));
  const saving = startSaving(store);
  await act(() => store().loadAgentForEdit(23));
  await act(() => saving);
  expect(store().editor).toMatchObject({
    recordId: 23,
    values: { form: { name: 'Mara' } },
    saved: { form: { name: 'Mara' } },
  });
  expect(service.sent('PUT /agents/23')).toEqual([]);
});

test('saves another assistant while the first is being saved', async () => {
  const store = await open();
  const finishSaving = service.hold('PUT /agents/21');
  const saving: Promise<unknown>[] = [];
  const save = (change: { name?: string; description?: string }) => {
    act(() => store().updateForm(change));
    saving.push(startSaving(store));
  };
  save({ description: '一' });
  await act(() => store().loadAgentForEdit(22));
  save({ name: '二' });
  await waitFor(() => expect(service.sent('PUT /agents/22')).toEqual([{ name: '二' }]));
  finishSaving();
  await act(() => Promise.all(saving));
  expect(service.sent('PUT /agents/21')).toEqual([{ description: '一' }]);
});

test.each([true, false])(
  'discarding edits during a save discards only later ones (save fails: %s)',
  async (isFailing) => {
    const store = await open();
    const { description } = store().editor!.values.form;
    act(() => store().updateForm({ name: '一' }));
    if (isFailing) service.faults.add({ path: '/agents/21', method: 'PUT', status: 403 });
    const finishSaving = service.hold('PUT /agents/21');
    const saving = startSaving(store);
    act(() => store().updateForm({ name: '一二', description: '后来写的' }));
    await act(() => store().discardEdits());
    finishSaving();
    await act(() => saving);
    await act(() => store().loadAgentForEdit(21));
    expect(store().editor?.values.form).toMatchObject({ name: '一', description });
    expect(hasEdits(store().editor)).toBe(isFailing);
  },
);

test('reopens a form left or reset during a save with the saved values', async () => {
  const store = await open();
  const saveAndThen = async (leave: () => unknown) => {
    const saving = startSaving(store);
    await act(async () => leave());
    await act(() => saving);
  };
  await act(() => store().initCreateForm());
  act(() => store().updateForm({ name: '新助手' }));
  act(() => store().updatePromptSlots({ prospect: { target_profile_description: '批发商' } }));
  await saveAndThen(() => store().loadAgentForEdit(21));
  expect(service.sent('POST /agents')).toHaveLength(1);
  await act(() => store().initCreateForm());
  expect(store().editor?.values.form.name).toBe('');

  await act(() => store().loadAgentForEdit(21));
  act(() => store().updateForm({ name: 'Luna 2' }));
  await saveAndThen(() => store().discardEdits());
  await act(() => store().loadAgentForEdit(21));
  expect(store().editor?.values.form.name).toBe('Luna 2');
  expect(hasEdits(store().editor)).toBe(false);
});

test.each(['/agents/21', '/agents/21/schedule'])(
  'saves nothing if the current state of %s cannot be read',
  async (path) => {
    const store = await open();
    act(() => store().updateForm({ description: '新的说明' }));
    service.faults.add({ path, method: 'GET', status: 503 });
    const onRetry = vi.fn();
    await act(async () => expect(await store().saveForm(onRetry)).toBeNull());
    expect([service.sent('PUT /agents/21'), service.sent('PATCH /agents/21/schedule')]).toEqual([[], []]);
    expect(store().editor?.values.form.description).toBe('新的说明');
    act(() => Toast.getState().message?.props?.action?.onPress());
    expect(onRetry).toHaveBeenCalledTimes(1);
  },
);

test('updates an assistant whose creation response was lost instead of creating a second one', async () => {
  const store = await open();
  await act(() => store().initCreateForm());
  act(() => store().updateForm({ name: 'Nova' }));
  act(() =>
    store().updatePromptSlots({
      prospect: { target_profile_description: '灯具进口商' },
      schedule: { email_account_id: 1 },
    }),
  );
  const sent = outreachFormToCreateRequest(store().editor!.values.form);
  service.faults.add({ path: '/agents', method: 'POST', offline: true, times: 1 });
  await act(async () => expect(await store().saveForm()).toBeNull());
  // The service has created it after all.
  await createAgent(sent);
  act(() => store().updateForm({ name: 'Nova 2' }));
  await act(async () => expect(await store().saveForm()).toBeTypeOf('number'));
  const made = service.world.get(agents).filter(({ name }) => name.startsWith('Nova'));
  expect(made).toMatchObject([{ name: 'Nova 2' }]);
});

test('a pause during a save is not reverted', async () => {
  const store = await open();
  await waitFor(() => expect(store().agentsLoaded).toBe(true));
  act(() => store().updateForm({ description: '新的说明' }));
  service.faults.add({ path: '/agents/21', method: 'PUT', slow: 50, times: 1 });
  await act(() => Promise.all([store().saveForm(), store().setAgentScheduleEnabled(21, false)]));
  expect(storedAgent()).toMatchObject({ schedule_enabled: false });
  expect(store().editor?.values.form.prompt_slots.schedule.enabled).toBe(false);
});

test('shows an assistant as paused even if the response was lost', async () => {
  const store = await open();
  service.faults.add({ path: '/agents/21', method: 'PUT', cutAfter: 0 });
  await act(async () => expect(await store().setAgentScheduleEnabled(21, false)).toBe(true));
  expect(store().editor?.values.form.prompt_slots.schedule.enabled).toBe(false);
});

test('reports the first invalid field on the screen and sends nothing', async () => {
  const store = await open();
  const onInvalidField = vi.fn();
  act(() => store().registerInvalidFieldHandler(onInvalidField));
  act(() => store().updatePromptSlots({ schedule: { workdays: [], channels: [] } }));
  await act(() => store().saveForm());
  expect(onInvalidField.mock.calls).toEqual([['schedule.channels']]);
  expect(service.sent('PUT /agents/21')).toEqual([]);
});

test('updates the list after copying, saving and deleting even if it cannot be reloaded', async () => {
  const store = await open();
  render(<ToastComponent />);
  await act(() => store().refreshAgents());
  const count = store().agents.length;
  const loseNextList = () => service.faults.add({ path: '/agents', method: 'GET', status: 500, times: 1 });
  // Copying also reads the list first. This "fault" lets that reading succeed, so that the next one fails.
  service.faults.add({ path: '/agents', method: 'GET', slow: 0, times: 1 });
  loseNextList();
  // A double click creates only one copy.
  await act(() => Promise.all([store().copyAgent(21), store().copyAgent(21)]));
  expect(store().agents).toHaveLength(count + 1);
  await act(() => store().loadAgentForEdit(21));
  act(() => store().updateForm({ name: 'Luna 2' }));
  loseNextList();
  await act(() => store().saveForm());
  expect(store().agents.find(({ id }) => id === 21)?.name).toBe('Luna 2');
  // The response to the second copy is lost.
  Toast.hide();
  service.faults.add({ path: '/agents/21/copy', cutAfter: 0, times: 1 });
  await act(() => store().copyAgent(21));
  expect(await screen.findByText('智能体已复制')).toBeTruthy();
  expect(store().agents).toHaveLength(count + 2);
  service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  await act(() => store().deleteAgent(21));
  expect(store().agents.some(({ id }) => id === 21)).toBe(false);
  expect(store()).toMatchObject({ isLoadingAgents: false, agentsFailure: { status: 500 } });
});

test('does not mistake a copy from another device for one that failed here', async () => {
  const store = await open();
  render(<ToastComponent />);
  await act(() => store().refreshAgents());
  await sendChange('POST', '/agents/21/copy', {}, 'bestEffort');
  service.faults.add({ path: '/agents/21/copy', offline: true });
  await act(() => store().copyAgent(21));
  expect(await screen.findByText(/复制失败|网络/)).toBeTruthy();
  expect(screen.queryByText('智能体已复制')).toBeNull();
});

test("updates the assistant's name on its companies", async () => {
  const { result } = renderHook(() => ({ now: useOutreachContext(), companies: useCustomerStore() }), {
    wrapper: ClientStores,
  });
  const names = () =>
    result.current.companies.getState().companies.flatMap(({ outreach_agent: agent }) => agent?.name ?? []);
  await waitFor(() => expect(names()).toContain('Luna'));
  await act(() => result.current.now.loadAgentForEdit(21));
  act(() => result.current.now.updateForm({ name: 'Luna 2' }));
  await act(() => result.current.now.saveForm());
  await waitFor(() => expect(new Set(names())).not.toContain('Luna'));
  expect(names()).toContain('Luna 2');
});

test("does not save a colleague's assistant", async () => {
  service.signIn('admin');
  const store = await open(32);
  expect(store().editor?.isReadOnly).toBe(true);
  await act(() => store().saveForm());
  expect(service.sent('PUT /agents/32')).toEqual([]);
});

const closeWindow = () => {
  window.dispatchEvent(new Event('pagehide'));
  cleanup();
};
const storedDrafts = () => Object.entries(localStorage).filter(([key]) => key.startsWith('sw.draft.'));

test('restores unsaved edits after a restart, on top of newer saved values, until they are discarded', async () => {
  let store = await open();
  act(() => store().updatePromptSlots({ email: { signature: 'Luna, Sales' } }));
  const notification = { notify_email: 'a@b.example', notify_wecom_webhook_url: 'https://robot.example/key' };
  act(() => store().updateScheduleSettings({ notification }));
  closeWindow();
  await waitFor(() => expect(storedDrafts().join()).toContain('Luna, Sales'));
  expect(storedDrafts().join()).not.toContain('robot.example');

  const agent = storedAgent();
  agent.name = 'Luna 3';
  store = await open();
  expect(store().editor).toMatchObject({
    values: {
      form: { name: 'Luna 3', prompt_slots: { email: { signature: 'Luna, Sales' } } },
      scheduleSettings: { notification: { notify_email: 'a@b.example' } },
    },
  });
  expect(hasEdits(store().editor)).toBe(true);
  await act(() => store().discardEdits());
  closeWindow();
  await waitFor(() => expect(storedDrafts()).toEqual([]));
});

test('does not restore old edits after the form was saved in a new session', async () => {
  const view = renderHook(() => ({ auth: useAuthStore(), now: useOutreachContext() }), {
    wrapper: ClientStores,
  });
  const { auth } = view.result.current;
  const store = () => view.result.current.now;
  await act(() => store().loadAgentForEdit(21));
  act(() => store().updateForm({ description: '旧的说明' }));
  const session = auth.getState().authData!;
  await act(() => auth.getState().clearAuthData());
  await act(() => auth.getState().setAuthData(session));
  await act(() => store().loadAgentForEdit(21));
  expect(store().editor?.values.form.description).toBe('旧的说明');
  await act(() => store().saveForm());
  window.dispatchEvent(new Event('pagehide'));
  await waitFor(() => expect(storedDrafts()).toEqual([]));
  // Longer than the delay before drafts are written.
  await new Promise((passed) => setTimeout(passed, 500));
  window.dispatchEvent(new Event('pagehide'));
  expect(storedDrafts()).toEqual([]);
});

test('shares unsaved edits between windows until one of them saves', async () => {
  const one = await open(21);
  act(() => one().updateForm({ description: '第一稿' }));
  await waitFor(() => expect(storedDrafts().join()).toContain('第一稿'));
  const other = await open(22);
  act(() => one().updateForm({ description: '第二稿' }));
  await waitFor(() => expect(storedDrafts().join()).toContain('第二稿'));
  await act(() => other().loadAgentForEdit(21));
  expect(other().editor?.values.form.description).toBe('第二稿');

  await act(() => other().loadAgentForEdit(22));
  await act(() => one().saveForm());
  await waitFor(() => expect(storedDrafts()).toEqual([]));
  act(() => one().updateForm({ description: '第三稿' }));
  await act(() => one().saveForm());
  await act(() => other().loadAgentForEdit(21));
  expect(other().editor?.values.form.description).toBe('第三稿');
  expect(hasEdits(other().editor)).toBe(false);
});

test.each(['edits', 'saves'])(
  'keeps the webhook address of a parked form if another window %s the assistant',
  async (change) => {
    const [one, other] = [await open(), await open()];
    const notification = { notify_wecom_webhook_url: 'https://robot.example/key' };
    act(() => one().updateScheduleSettings({ notification }));
    act(() => one().updateForm({ description: '第一稿' }));
    await waitFor(() => expect(other().editor?.values.form.description).toBe('第一稿'));
    await act(() => one().loadAgentForEdit(22));
    act(() => other().updateForm({ description: '第二稿' }));
    await waitFor(() => expect(storedDrafts().join()).toContain('第二稿'));
    if (change === 'saves') {
      await act(() => other().saveForm());
      await waitFor(() => expect(storedDrafts()).toEqual([]));
    }
    await act(() => one().loadAgentForEdit(21));
    expect(one().editor?.values).toMatchObject({
      form: { description: '第二稿' },
      scheduleSettings: { notification },
    });
  },
);

test('syncs edits from another window into an open form', async () => {
  const [one, other] = [await open(), await open()];
  act(() => one().updatePromptSlots({ email: { signature: 'Luna, Sales' } }));
  await waitFor(() => expect(other().editor?.values.form.prompt_slots.email.signature).toBe('Luna, Sales'));
  await act(() => one().loadAgentForEdit(22));
  act(() => other().updateForm({ description: '第四稿' }));
  await waitFor(() => expect(storedDrafts().join()).toContain('第四稿'));
  await act(() => one().loadAgentForEdit(21));
  expect(one().editor?.values.form).toMatchObject({
    description: '第四稿',
    prompt_slots: { email: { signature: 'Luna, Sales' } },
  });
});
