import { act, cleanup, render, screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { createAgent, deleteAgent, getAgent, updateAgent } from '@/agents/calls/agents';
import { audienceRequest } from '@/agents/model/audience-request';
import type { AgentRecord } from '@/agents/model/record';
import { useAgentContext } from '@/agents/store';
import { pause } from '@/platform/pause';
import { Toast, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { agents as seededAgents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { AudienceNew } from './AudienceNew';

const service = testService({ as: 'complete' });

const product = () => screen.findByPlaceholderText<HTMLTextAreaElement>('例如：定制纸袋、礼品袋');
const applyPreset = () => press(/填入.+表单/);
const confirm = async () => press('确认找客', within(await screen.findByRole('dialog')));
const start = async () => {
  await press('开始找客');
  await confirm();
};
async function open(copyId?: number) {
  startRouter('/agent?new=1');
  const onStarted = vi.fn();
  function Page() {
    const copyFrom = useAgentContext(({ agents }) => agents.find(({ id }) => id === copyId));
    const refresh = useAgentContext((state) => state.refreshAgents);
    const [isElsewhere, setElsewhere] = useState(false);
    return (
      <>
        {isElsewhere ? null : <AudienceNew copyFrom={copyFrom} onStarted={onStarted} />}
        <button type="button" onClick={() => setElsewhere(!isElsewhere)}>
          别处
        </button>
        <button type="button" onClick={() => void refresh()}>
          更新列表
        </button>
        <ToastComponent />
      </>
    );
  }
  render(<Page />, { wrapper: ClientStores });
  return { onStarted };
}

async function reopenPage() {
  await press('别处');
  await press('别处');
}

const createWithNameOfPreset = async () => {
  const { data } = await createAgent(
    audienceRequest({ name: '德国灯具批发商', countries: ['德国'], product: '灯', companyTypes: ['进口商'] }),
  );
  return (data as AgentRecord).id;
};

test('does not create an audience again after a lost response', async () => {
  const { onStarted } = await open();
  await applyPreset();
  service.faults.add({ path: '/agents', method: 'POST', offline: true, times: 1 });
  await press('开始找客');
  await confirm();
  await waitFor(() => expect(service.sent('POST /agents')).toHaveLength(1));
  // As if the request had arrived although its response was lost.
  const id = await createWithNameOfPreset();
  const searchesContacts = await screen.findByRole('switch');
  await user.click(searchesContacts);
  await confirm();
  await waitFor(() => expect(onStarted).toHaveBeenCalledWith(id, expect.any(Number)));
  // The lost one and that of `createWithNameOfPreset`.
  expect(service.sent('POST /agents')).toHaveLength(2);
  // The audience gets the later choice, which affects the price of its runs.
  expect((await getAgent(id)).data).toMatchObject({ prompt_slots: { contact_policy: { enabled: false } } });
});

test('does not mistake an older audience of the same name for the new one', async () => {
  const { onStarted } = await open();
  await screen.findByText('返回我的客群');
  // Created on another device, so it is missing in the loaded list.
  const older = await createWithNameOfPreset();
  await applyPreset();
  service.faults.add({ path: '/agents', method: 'POST', offline: true, times: 1 });
  await press('开始找客');
  await confirm();
  await waitFor(() => expect(service.sent('POST /agents')).toHaveLength(2));
  await confirm();
  await waitFor(() => expect(onStarted).toHaveBeenCalled());
  expect(onStarted).not.toHaveBeenCalledWith(older, expect.any(Number));
});

test('a retry after a failed start uses the same audience; if it was deleted, a new one instead of an older namesake', async () => {
  const older = await createWithNameOfPreset();
  const { onStarted } = await open();
  await applyPreset();
  service.faults.add({ path: '/chats', method: 'POST', status: 403, times: 2 });
  for (const attempts of [1, 2]) {
    await press('开始找客');
    await confirm();
    await waitFor(() => expect(service.sent('POST /chats')).toHaveLength(attempts));
  }
  // The older one and that of the first attempt.
  expect(service.sent('POST /agents')).toHaveLength(2);
  const [created, createdAgain] = [older + 1, older + 2];
  await deleteAgent(created);
  await press('开始找客');
  await confirm();
  await waitFor(() => expect(onStarted).toHaveBeenCalledWith(createdAgain, expect.any(Number)));
});

test('after a failed run, only an immediate retry reuses the audience, with the conditions of the form', async () => {
  const { onStarted } = await open();
  await applyPreset();
  service.faults.add({ path: '/chats', method: 'POST', status: 403, times: 2 });
  await start();
  await waitFor(() => expect(service.sent('POST /chats')).toHaveLength(1));
  const { id, prompt_slots: wanted } = service.world.get(seededAgents).at(-1)!;
  const conditions = structuredClone(wanted);
  await updateAgent(id, { prompt_slots: { icp: { countries: '法国' } } });
  await start();
  await waitFor(() => expect(service.sent('POST /chats')).toHaveLength(2));
  expect((await getAgent(id)).data).toMatchObject({ prompt_slots: conditions });

  await reopenPage();
  await applyPreset();
  await start();
  await waitFor(() => expect(onStarted).toHaveBeenCalledWith(id + 1, expect.any(Number)));
});

test('shows presets as soon as the knowledge base is ready', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.signIn('invited');
  await open();
  await screen.findByText(/建好后每次找客都能一键带入/);
  service.clock.advance(60 * 60_000);
  await vi.advanceTimersByTimeAsync(10_000);
  await screen.findByText(/已按你的理想客户画像提炼出/);
});

test('keeps edits to copied conditions when the copied audience changes', async () => {
  await open(8);
  const field = await screen.findByDisplayValue('露营灯');
  await user.type(field, '、射灯');
  await updateAgent(8, { description: '变了' });
  await press('更新列表');
  await waitFor(() => expect(service.sent('GET /agents').length).toBeGreaterThan(1));
  expect(field).toHaveProperty('value', '露营灯、射灯');
});

test('restores the draft when the page is reopened, until the audience was created', async () => {
  const { onStarted } = await open(7);
  await user.type(await screen.findByDisplayValue('LED 灯具'), '、射灯');
  await reopenPage();
  expect(await screen.findByDisplayValue('LED 灯具、射灯')).toBeTruthy();
  await press('开始找客');
  await confirm();
  await waitFor(() => expect(onStarted).toHaveBeenCalled());
  await reopenPage();
  expect(await screen.findByDisplayValue('LED 灯具')).toBeTruthy();
});

test('shows an empty form after the audience was created', async () => {
  const { onStarted } = await open();
  await applyPreset();
  await user.type(await product(), '、射灯');
  await press('开始找客');
  await confirm();
  await waitFor(() => expect(onStarted).toHaveBeenCalled());
  await reopenPage();
  expect((await product()).value).toBe('');
});

test('does not create an audience twice when the page is reopened during the creation', async () => {
  await open();
  await applyPreset();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/agents', method: 'POST', slow: 20_000, times: 1 });
  await press('开始找客');
  await confirm();
  await reopenPage();
  expect(await screen.findByRole('button', { name: '创建中…' })).toHaveProperty('disabled', true);
  await vi.advanceTimersByTimeAsync(20_000);
  vi.useRealTimers();
  await waitFor(async () => expect((await product()).value).toBe(''));
  expect(service.sent('POST /agents')).toHaveLength(1);
});

test('restores the draft after a restart', async () => {
  await open();
  await user.type(await product(), '铜阀门');
  window.dispatchEvent(new Event('pagehide'));
  cleanup();
  await open();
  expect((await product()).value).toBe('铜阀门');
});

const undo = () => act(() => Toast.getState().message?.props?.action?.onPress());
test('can undo an applied preset and keeps later edits, also after leaving the page', async () => {
  await open();
  await user.clear(await product());
  await user.type(await product(), '铜阀门');
  await applyPreset();
  expect((await product()).value).not.toBe('铜阀门');
  await user.type(screen.getByLabelText(/客群名称/), '二');
  await press('开始找客');
  await screen.findByRole('dialog');
  undo();
  // An incomplete form cannot be confirmed.
  expect(screen.queryByRole('dialog')).toBeNull();
  expect((await product()).value).toBe('铜阀门');
  expect(screen.getByLabelText(/客群名称/)).toHaveProperty('value', expect.stringMatching(/.二$/));

  await applyPreset();
  await reopenPage();
  undo();
  expect((await product()).value).toBe('铜阀门');
});

test('a failed load is not shown as a missing knowledge base', async () => {
  service.faults.add({ path: '/kb/overview', status: 503, times: 1 });
  await open();
  expect(await screen.findByText('企业档案读取失败')).toBeTruthy();
  expect(screen.queryByText('建立企业档案')).toBeNull();
  await press('重试');
  expect(await screen.findByText('已匹配 6 个客群')).toBeTruthy();
});

test('a failed reload keeps the presets', async () => {
  await open();
  expect(await screen.findByText('已匹配 6 个客群')).toBeTruthy();
  service.faults.add({ path: '/kb/audience-presets', status: 503 });
  const loads = service.sent('GET /kb/audience-presets').length;
  await reopenPage();
  await waitFor(() => expect(service.sent('GET /kb/audience-presets').length).toBeGreaterThan(loads));
  await act(() => pause(100));
  await applyPreset();
  expect((await product()).value).not.toBe('');
});

test('shows the organisation’s balance to its members', async () => {
  service.signIn('quota');
  await open();
  await applyPreset();
  await press('开始找客');
  expect(await within(await screen.findByRole('dialog')).findByText('540')).toBeTruthy();
});
