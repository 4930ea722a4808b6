import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useAuthStore } from '@/core/auth';
import { hasEdits } from '@/core/forms/record-form';
import { deepPatch } from '@/platform/deep-patch';
import { ClientStores } from '@/testing/client-stores';
import { agentToOutreachForm } from '../model/default-form';
import type { OutreachEmailStep } from '../model/email-step';
import type { OutreachForm } from '../model/form';
import { useOutreachContext } from '../store';
import { testOutreachStore } from './testing/test-outreach-store';

const { open, storedAgent } = testOutreachStore();

test('opens the last of two assistants requested in quick succession', async () => {
  const store = await open();
  await act(() => Promise.all([store().loadAgentForEdit(22), store().loadAgentForEdit(23)]));
  await waitFor(() => expect(store().isLoadingDetail).toBe(false));
  expect(store().editor?.values.form.name).toBe('Mara');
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
