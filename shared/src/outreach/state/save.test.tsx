import { act, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { createAgent, patchAgentSchedule } from '@/agents/calls/agents';
import { EMPTY_SCHEDULE_FORM } from '@/agents/model/schedule';
import { hasEdits } from '@/core/forms/record-form';
import { deepPatch } from '@/platform/deep-patch';
import { Toast } from '@/platform/toast';
import { agents } from '../../../../service/agents/seed';
import { outreachFormToCreateRequest } from '../model/default-form';
import type { OutreachState } from './types';
import { testOutreachStore } from './testing/test-outreach-store';

const { service, open, storedAgent } = testOutreachStore();
/** Returns the running request, so that a test can act before it ends. */
function startSaving(store: () => OutreachState): Promise<unknown> {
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

test('saving preserves changes made on other devices since the form was opened', async () => {
  const store = await open();
  const agent = storedAgent();
  const changedElsewhere = {
    schedule: { workdays: [6] },
    prospect: { target_profile_description: '手机上写的', targeting: { countries: ['pl'] } },
  };
  agent.name = 'Luna 波兰';
  agent.prompt_slots = deepPatch(agent.prompt_slots, changedElsewhere);
  const notification = { notify_email_enabled: true, notify_email: 'phone@lanche.example' };
  await patchAgentSchedule(21, { notification: { ...EMPTY_SCHEDULE_FORM.notification, ...notification } });
  const targeting = { contact_requirements: ['technical'] };
  act(() => store().updatePromptSlots({ email: { quote_previous: false }, prospect: { targeting } }));
  await act(() => store().saveForm());
  expect(agent).toMatchObject({
    name: 'Luna 波兰',
    prompt_slots: { ...changedElsewhere, email: { quote_previous: false } },
  });
  expect(agent.prompt_slots['prospect']).toMatchObject({ targeting });
  // The schedule follows the new workdays; its notifications are not sent.
  expect(service.sent('PATCH /agents/21/schedule').at(-1)).toEqual({ schedule_cron: '0 9 * * 6' });
  expect(store().editor?.values.form.prompt_slots).toMatchObject(changedElsewhere);
});

test('saves edits to a section that is missing from the response, and leaves its other fields', async () => {
  const store = await open();
  const agent = storedAgent();
  const before = structuredClone(agent.prompt_slots['email']) as object;
  const body = { data: { ...agent, prompt_slots: { ...agent.prompt_slots, email: null } } };
  act(() => store().updatePromptSlots({ email: { signature: 'Luna, Sales' } }));
  service.faults.add({ path: '/agents/21', method: 'GET', body, times: 1 });
  await act(() => store().saveForm());
  expect(agent.prompt_slots['email']).toEqual({ ...before, signature: 'Luna, Sales' });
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

test('reports the first invalid field on the screen and sends nothing', async () => {
  const store = await open();
  const onInvalidField = vi.fn();
  act(() => store().registerInvalidFieldHandler(onInvalidField));
  act(() => store().updatePromptSlots({ schedule: { workdays: [], channels: [] } }));
  await act(() => store().saveForm());
  expect(onInvalidField.mock.calls).toEqual([['schedule.channels']]);
  expect(service.sent('PUT /agents/21')).toEqual([]);
});

test("does not save a colleague's assistant", async () => {
  service.signIn('admin');
  const store = await open(32);
  expect(store().editor?.isReadOnly).toBe(true);
  await act(() => store().saveForm());
  expect(service.sent('PUT /agents/32')).toEqual([]);
});
