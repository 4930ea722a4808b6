import { beforeEach, expect, test, vi } from 'vitest';
import { betweenSessions } from '@/core/session/current-session';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import { Toast } from '@/platform/toast';
import { canClosePage } from '@/testing/can-close-page';
import { testService } from '../../../../../service/testing';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { WorkbenchBatchJob } from '../model/batch-jobs';
import { memberSelectionKey } from '../model/member-key';
import { createBatchRun } from './batch-run';
import { openBoard } from './testing/open-test-board';

const service = testService({ as: 'complete' });
const showToast = vi.spyOn(Toast, 'show');
beforeEach(() => void showToast.mockClear());
const signOut = () => betweenSessions(async () => undefined);
const pressNotice = () => Toast.getState().message?.props?.action?.onPress();
const toastTexts = () => showToast.mock.calls.map(([{ text1 }]) => text1);

test('asks before leaving during a batch and reports the companies not processed', async () => {
  const { members } = await openBoard();
  const of = (id: number) => members().filter(({ agent_id }) => agent_id === id);
  const batch = createBatchRun();
  const run = batch
    .getState()
    .run([{ action: 'pause', label: '暂停触达', members: [...of(21).slice(0, 3), ...of(22).slice(0, 2)] }]);
  await vi.waitFor(() => expect(batch.getState().progress).toContain('暂停触达'));
  expect(canClosePage()).toBe(false);
  // Another batch does not start meanwhile.
  await batch.getState().run([{ action: 'pause', label: '暂停触达', members: of(23) }]);
  await signOut();
  await run;
  expect(service.sent('POST /agents/23/outreach-pool/batch')).toEqual([]);
  expect(canClosePage()).toBe(true);
  expect(toastTexts()).toEqual(['批量操作已中断，还有 2 家未处理']);
  expect(batch.getState()).toMatchObject({ isRunning: false, busyKey: '', statuses: {} });
});

test('offers a retry if the current state could not be read before a batch', async () => {
  const { board, members } = await openBoard({ agentId: 21 });
  const { batch } = board;
  const [company] = members();
  board.actions.onToggleSelect(company!);
  const filterUnchanged = vi.fn(() => Promise.resolve([company!.company_basic_id]));
  const path = '/agents/21/outreach-pool/batch';
  const stopFailing = service.faults.add({ path, method: 'GET', status: 503 });
  await batch.getState().run([{ action: 'pause', label: '暂停触达', members: [company!], filterUnchanged }]);
  expect(service.sent(`POST ${path}`)).toEqual([]);
  const { message } = Toast.getState();
  expect(message?.text1).toContain('未作任何更改');
  stopFailing();
  // The notice stays available while another batch is running.
  const other = batch
    .getState()
    .run([{ action: 'pause', label: '暂停触达', members: members().slice(1, 2) }]);
  message?.props?.action?.onPress();
  const notice = Toast.getState().message;
  expect(notice?.text1).toBe('正在处理另一批公司，请等它结束后再重试');
  await signOut();
  await other;
  const before = service.sent(`POST ${path}`).length;
  notice?.props?.action?.onPress();
  await vi.waitFor(() => expect(service.sent(`POST ${path}`)).toHaveLength(before + 1));
  // The retry re-reads the companies, since the first reading is outdated.
  expect(filterUnchanged).toHaveBeenCalledTimes(2);
});

test('a retry sends only what was not sent and is still selected', async () => {
  const { board, members } = await openBoard();
  const of = (id: number) => members().filter(({ agent_id }) => agent_id === id);
  const [deselected, kept] = of(22);
  const chosen = [of(21)[0]!, deselected!, kept!];
  chosen.forEach(board.actions.onToggleSelect);
  let isReadable = false;
  const filterUnchanged = async (agentId: number, ids: readonly number[]) =>
    agentId === 21 || isReadable ? ids : null;
  const path = '/agents/:id/outreach-pool/batch';
  const data = { batch_id: 'b', action: 'pause', status: 'completed', total: 1, succeeded: 1 };
  service.faults.add({ path, method: 'POST', afterwards: true, body: { data } });
  const pause = () =>
    board.batch.getState().run([{ action: 'pause', label: '暂停触达', members: chosen, filterUnchanged }]);
  const sent = (id: number) => service.sent(`POST /agents/${id}/outreach-pool/batch`);
  await pause();
  board.actions.onToggleSelect(deselected!);
  isReadable = true;
  pressNotice();
  await vi.waitFor(() => expect(sent(22)).toHaveLength(1));
  expect(sent(22)).toMatchObject([{ company_basic_ids: [kept!.company_basic_id] }]);
  expect(sent(21)).toHaveLength(1);

  await vi.waitFor(() => expect(board.batch.getState().isRunning).toBe(false));
  isReadable = false;
  await pause();
  isReadable = true;
  // The user can no longer see what is selected.
  board.close();
  pressNotice();
  expect(toastTexts().at(-1)).toBe('这些公司已不再选中，请重新选择');
  expect(board.batch.getState().isRunning).toBe(false);
});

test('sends nothing if the user signs out while the companies are read again, or if that fails', async () => {
  const { members } = await openBoard({ agentId: 21 });
  const batch = createBatchRun();
  const run = (filterUnchanged: WorkbenchBatchJob['filterUnchanged'] & {}) =>
    batch
      .getState()
      .run([{ action: 'pause', label: '暂停触达', members: members().slice(0, 2), filterUnchanged }]);
  await run(async (_, ids) => {
    await signOut();
    return ids;
  });
  await run(() => Promise.reject(new Error('x')));
  expect(toastTexts()).toEqual(['批量操作已中断，还有 2 家未处理', '批量操作失败，请稍后重试']);
  expect(batch.getState().isRunning).toBe(false);
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toEqual([]);
});

test('sends the options of a job', async () => {
  const { members } = await openBoard({ agentId: 21 });
  const [member] = members();
  const company_basic_ids = [member!.company_basic_id];
  const path = '/agents/21/outreach-pool/batch';
  service.faults.add({ path, method: 'POST', status: 409, afterwards: true });
  const run = (job: Omit<WorkbenchBatchJob, 'members' | 'label'>) =>
    createBatchRun()
      .getState()
      .run([{ ...job, members: [member!], label: '' }]);
  await run({ action: 'approve', resumePaused: true, sendImmediately: true });
  await run({ action: 'return_to_sea', reason: '没有需求', companyTagIds: [3] });
  expect(service.sent(`POST ${path}`)).toEqual([
    { action: 'approve', company_basic_ids, resume_paused: true, send_immediately: true },
    { action: 'return_to_sea', company_basic_ids, reason: '没有需求', company_tag_ids: [3] },
  ]);
});

test('keeps only failed companies selected when the service does not list all', async () => {
  const batch = createBatchRun();
  const { members } = await openBoard({ agentId: 21 });
  const some = members().slice(0, 4);
  const items = [
    { company_basic_id: some[0]!.company_basic_id, ok: true },
    { company_basic_id: some[1]!.company_basic_id, item_status: 'failed', ok: false },
    { company_basic_id: some[2]!.company_basic_id, item_status: 'succeeded' },
  ];
  const batchData = { batch_id: 'b', action: 'approve', status: 'completed', total: 4, succeeded: 3, items };
  const path = '/agents/21/outreach-pool/batch';
  service.faults.add({ path, method: 'POST', body: { data: batchData }, times: 1 });
  const refreshed = vi.fn();
  const subscription = subscribeCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, refreshed);
  await batch.getState().run([{ action: 'approve', label: '批准', members: some }]);
  subscription.remove();
  // Otherwise the board would still offer their mails for approval.
  expect(refreshed).toHaveBeenCalledOnce();
  expect(batch.getState().done).toEqual([some[0]!, some[2]!, some[3]!].map(memberSelectionKey));
  expect(toastTexts()).toEqual(['批准完成：成功 3，失败 1']);
  service.faults.add({ path, method: 'POST', status: 403 });
  await batch.getState().run([{ action: 'approve', label: '批准', members: some }]);
  expect(batch.getState().done).toEqual([]);
});

test('follows a batch after a restart instead of sending it again', async () => {
  const { members } = await openBoard();
  const [first, second] = [createBatchRun(), createBatchRun()];
  const chosen = members().filter(({ agent_id }) => agent_id === 21);
  void first.getState().run([{ action: 'pause', label: '暂停触达', members: chosen.slice(0, 3) }]);
  await vi.waitFor(() => expect(first.getState().progress).toContain('暂停触达'));
  const { part } = first.getState();
  await signOut();
  const following = second.getState().resume(part!);
  expect(canClosePage()).toBe(true);
  await vi.waitFor(() => expect(second.getState().progress).toBe('暂停触达（0/3）'));
  expect(Object.keys(second.getState().statuses)).toHaveLength(3);
  service.clock.advance(10_000);
  await following;
  expect(toastTexts()).toEqual(['已暂停触达 3 家']);
  await second.getState().resume(part!);
  expect(toastTexts()).toHaveLength(1);
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toHaveLength(1);
});
