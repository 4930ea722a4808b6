import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { agents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { useOutreachContext } from '../store';

const service = testService({ as: 'complete' });
async function openLuna() {
  const view = renderHook(() => useOutreachContext(), { wrapper: ClientStores });
  await act(() => view.result.current.loadAgentForEdit(21));
  return () => view.result.current;
}

test('what is typed while a save runs stays, and stays unsaved', async () => {
  const now = await openLuna();
  act(() => now().updatePromptSlots({ schedule: { pool_capacity: 30 } }));
  let saving: Promise<unknown> = Promise.resolve();
  act(() => void (saving = now().saveForm()));
  act(() => now().updateForm({ name: 'Luna 2' }));
  await act(() => saving);
  expect(now().editor).toMatchObject({ form: { name: 'Luna 2' }, formSnapshot: { name: 'Luna' } });
  expect(now().editor?.formSnapshot.prompt_slots.schedule.pool_capacity).toBe(30);
});

test('of two assistants opened in quick turn the later one stays', async () => {
  const now = await openLuna();
  await act(() => Promise.all([now().loadAgentForEdit(22), now().loadAgentForEdit(23)]));
  await waitFor(() => expect(now().isLoadingDetail).toBe(false));
  expect(now().editor?.form.name).toBe('Mara');
});

test('a schedule that could not be saved is still to be saved', async () => {
  const now = await openLuna();
  act(() => now().updateScheduleSettings({ notification: { notify_email: 'a@b.example' } }));
  service.faults.add({ path: '/agents/21/schedule', method: 'PUT', status: 500 });
  await act(() => now().saveForm());
  const { scheduleSettings, settingsSnapshot } = now().editor ?? {};
  expect(scheduleSettings?.notification.notify_email).toBe('a@b.example');
  expect(settingsSnapshot?.notification.notify_email).toBeNull();
});

test('an assistant that was paused elsewhere stays paused when its form is saved', async () => {
  const now = await openLuna();
  const agent = service.world.get(agents).find(({ id }) => id === 21);
  if (agent) agent.schedule_enabled = false;
  act(() => now().updateForm({ description: '新的说明' }));
  await act(() => now().saveForm());
  expect(agent).toMatchObject({ description: '新的说明', schedule_enabled: false });
});
