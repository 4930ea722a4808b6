import { beforeEach, expect, it, test, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { agents } from '../../../../service/agents/seed';
import { HOUR } from '../../../../service/core/clock';
import { members, poolOf } from '../../../../service/outreach/pool/members';
import type { ProspectCompany } from '../../../../service/prospects/records';
import { companies, companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { betweenSessions } from '@/core/session/current-session';
import { canClosePage } from '@/testing/can-close-page';
import { addOutreachPoolMembers, loadAllPoolCompanyIds, removeOutreachPoolMembers } from '../calls/pool';
import { enrollAndStartOutreach, resumeUnfinishedEnrolments } from './enrol';
import { rejectionNote } from './pool-rows';
import { outcomeOfStart, startOutreachForCompanies } from './start';
import { addUnfinished, readUnfinished } from './unfinished';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const ASSISTANT = 21;
const START = '/mission/workflows/batch';
const MEMBERS = '/agents/:id/outreach-pool/members';
const inPool = () => poolOf(service.world, ASSISTANT).map(({ company_basic_id }) => company_basic_id);
const ownCompanies = () => companiesOf(service.world, ACCOUNTS.complete.user_id);
/** Companies in no pool, all with a contact that has an e-mail address. */
function availableCompanies(count: number): ProspectCompany[] {
  // Creates the pools, which marks their companies.
  inPool();
  const [model] = ownCompanies().filter(({ key_contact: [first] }) => first?.email.includes('@'));
  return ownCompanies()
    .filter((company) => !company.outreach_agent_id && !company.deleted_at)
    .slice(0, count)
    .map((company) => Object.assign(company, { key_contact: structuredClone(model!.key_contact) }));
}

it("adds and starts companies, without duplicates and with the assistant's accounts", async () => {
  const [one] = availableCompanies(1);
  const { schedule } = service.world.get(agents).find(({ id }) => id === ASSISTANT)!.prompt_slots;
  Object.assign(schedule!, { linkedin_account_id: 3 });
  const result = await enrollAndStartOutreach(ASSISTANT, [one!.id, one!.id, -1, 'x']);
  expect(result).toEqual({
    isAnyStarted: true,
    hasChangedPool: true,
    startedCompanyIds: [one!.id],
    failedCompanyIds: [],
    message: '已加入触达池并启动',
    tone: 'success',
  });
  expect(service.sent(`POST /agents/${ASSISTANT}/outreach-pool/members`)).toEqual([
    { company_basic_ids: [one!.id], move_policy: 'reject' },
  ]);
  expect(service.sent(`POST ${START}`)).toEqual([
    {
      company_basic_ids: [one!.id],
      agent_id: ASSISTANT,
      email_account_id: 1,
      linkedin_account_id: 3,
      execution_mode: 'semi_auto',
    },
  ]);
});

it('removes companies that fail to start, except those that were in the pool before', async () => {
  const ids = availableCompanies(24).map(({ id }) => id);
  const [startedBefore] = inPool();
  const inOtherPool = ownCompanies().find((company) => company.outreach_agent_id === 22);
  // Companies are started 20 at a time; the first request and its repetition fail.
  const [failed, started] = [ids.slice(0, 19), ids.slice(19)];
  service.faults.add({ path: START, status: 500, times: 2 });
  const result = await enrollAndStartOutreach(ASSISTANT, [startedBefore, ...ids, inOtherPool!.id]);
  expect(result).toMatchObject({ isAnyStarted: true, hasChangedPool: true, tone: 'warning' });
  expect(result.message).toBe(
    '部分启动成功（6/25）。失败原因：服务暂时不可用，请稍后重试。启动失败的公司已移出触达池。1 家已在其他触达池，未加入触达池',
  );
  expect(result.startedCompanyIds).toEqual([startedBefore, ...started]);
  expect(inPool()).toEqual(expect.arrayContaining([startedBefore, ...started]));
  expect(inPool().filter((id) => failed.includes(id))).toEqual([]);
  expect(canClosePage()).toBe(true);
});

it('asks before leaving while more than 20 companies are being started', async () => {
  const { fetch } = globalThis;
  const closableAtStarts: boolean[] = [];
  globalThis.fetch = (input, init) => {
    if (new URL(input as string).pathname.endsWith(START)) closableAtStarts.push(canClosePage());
    return fetch(input, init);
  };
  const ids = availableCompanies(40).map(({ id }) => id);
  expect(await enrollAndStartOutreach(ASSISTANT, ids)).toMatchObject({ startedCompanyIds: ids });
  expect(closableAtStarts).toEqual([false, false]);
  expect(canClosePage()).toBe(true);
});

it('keeps a company that was in the pool before, not started, if its start fails', async () => {
  const [one] = availableCompanies(1);
  await addOutreachPoolMembers(ASSISTANT, [one!.id]);
  service.faults.add({ path: START, status: 500, times: 2 });
  expect(await enrollAndStartOutreach(ASSISTANT, [one!.id])).toMatchObject({ failedCompanyIds: [one!.id] });
  expect(inPool()).toContain(one!.id);
});

it.each([START, '/outreach-pool/members'])(
  'after a restart, starts the companies that are still in the pool if the client was closed during %s',
  async (path) => {
    const [one, two] = availableCompanies(2);
    let isClosed = false;
    const originalFetch = globalThis.fetch;
    globalThis.fetch = async (...request) => {
      if (!new URL(request[0] as string).pathname.endsWith(path)) return originalFetch(...request);
      // The companies are in the pool, but not started.
      if (path !== START) await originalFetch(...request);
      isClosed = true;
      return new Promise(() => undefined);
    };
    // Left from an earlier attempt; the user now wants it in the pool.
    addUnfinished(ASSISTANT, 'unremoved', [one!.id]);
    vi.resetModules();
    const closed = await import('./enrol');
    void closed.enrollAndStartOutreach(ASSISTANT, [one!.id, two!.id]);
    await vi.waitFor(() => expect(isClosed).toBe(true));
    globalThis.fetch = originalFetch;
    await removeOutreachPoolMembers(ASSISTANT, [two!.id]);
    vi.resetModules();
    service.clock.advance(HOUR);
    const restarted = await import('./enrol');
    expect(await restarted.resumeUnfinishedEnrolments(ASSISTANT)).toMatchObject({ tone: 'success' });
    expect(service.sent(`POST ${START}`)).toMatchObject([{ company_basic_ids: [one!.id] }]);
    expect(await restarted.resumeUnfinishedEnrolments(ASSISTANT)).toBeNull();
  },
);

it('starts the companies when the user signs in again who has signed out during the start', async () => {
  const [one] = availableCompanies(1);
  service.hold(`POST ${START}`);
  const interrupted = enrollAndStartOutreach(ASSISTANT, [one!.id]);
  await vi.waitFor(() => expect(service.sent(`POST ${MEMBERS.replace(':id', '21')}`)).toHaveLength(1));
  await betweenSessions(async () => undefined);
  await interrupted;
  service.signIn('complete');
  expect(readUnfinished(ASSISTANT, 'unstarted')).toEqual([one!.id]);
  expect(readUnfinished(ASSISTANT, 'unremoved')).toEqual([]);
});

it('starts companies whose start an earlier version has stored, as soon as the pool can be read', async () => {
  const [one] = availableCompanies(1);
  await addOutreachPoolMembers(ASSISTANT, [one!.id]);
  localStorage.setItem(`sw.outreach.unstarted_${ASSISTANT}`, JSON.stringify([one!.id]));
  service.faults.add({ path: '/agents/:id/outreach-pool', status: 403, times: 1 });
  expect(await resumeUnfinishedEnrolments(ASSISTANT)).toBeNull();
  expect(await resumeUnfinishedEnrolments(ASSISTANT)).toMatchObject({ tone: 'success' });
  expect(await resumeUnfinishedEnrolments(ASSISTANT)).toBeNull();
});

it('a finished start does not affect another one that is still running', async () => {
  const [one, two] = availableCompanies(2);
  service.faults.add({ path: START, slow: 1500, times: 1 });
  const first = enrollAndStartOutreach(ASSISTANT, [one!.id]);
  await vi.waitFor(() => expect(service.sent(`POST ${START}`)).toHaveLength(1));
  await enrollAndStartOutreach(ASSISTANT, [two!.id]);
  expect(await resumeUnfinishedEnrolments(ASSISTANT)).toBeNull();
  expect(await first).toMatchObject({ startedCompanyIds: [one!.id] });
});

it('a new window does not start companies that another one is starting', async () => {
  // The browser refuses a lock that another window holds.
  const held = new Set<string>();
  const request = (
    name: string,
    { ifAvailable }: LockOptions,
    work: LockGrantedCallback<Promise<unknown>>,
  ) => {
    if (held.has(name)) return ifAvailable ? work(null) : new Promise(() => {});
    held.add(name);
    return work({ name, mode: 'shared' }).finally(() => held.delete(name));
  };
  Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true });
  const release = service.hold(`POST ${START}`);
  const first = enrollAndStartOutreach(
    ASSISTANT,
    availableCompanies(1).map(({ id }) => id),
  );
  await vi.waitFor(() => expect(held.size).toBe(1));
  vi.resetModules();
  const second = await import('./enrol');
  await second.resumeUnfinishedEnrolments(ASSISTANT);
  release();
  await first;
  Reflect.deleteProperty(navigator, 'locks');
  expect(service.sent(`POST ${START}`)).toHaveLength(1);
});

it('starts companies even without access to locks', async () => {
  const request = vi.fn().mockRejectedValue(new DOMException('The request was denied.', 'SecurityError'));
  Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true });
  const [one] = availableCompanies(1);
  const { isAnyStarted } = await enrollAndStartOutreach(ASSISTANT, [one!.id]);
  Reflect.deleteProperty(navigator, 'locks');
  expect(isAnyStarted).toBe(true);
});

it('reports a failed start and a failed removal', async () => {
  const [one, two] = availableCompanies(2);
  service.faults.add({ path: START, status: 500, times: 4 });
  const first = await enrollAndStartOutreach(ASSISTANT, [one!.id]);
  expect(first).toMatchObject({ isAnyStarted: false, hasChangedPool: true, tone: 'error' });
  expect(first.message).toBe('启动失败，未加入触达池：服务暂时不可用，请稍后重试');
  service.faults.add({ path: MEMBERS, method: 'DELETE', status: 403 });
  const second = await enrollAndStartOutreach(ASSISTANT, [two!.id]);
  expect(second.message).toBe(
    '启动失败：服务暂时不可用，请稍后重试。已尝试移出触达池，但移出失败：没有权限执行此操作',
  );
  service.faults.add({ path: MEMBERS, method: 'POST', status: 403 });
  expect(await enrollAndStartOutreach(ASSISTANT, [one!.id])).toMatchObject({
    isAnyStarted: false,
    hasChangedPool: false,
  });
});

it('starts companies if the response to adding them was lost, and removes those that fail to start', async () => {
  const [one, two] = availableCompanies(2);
  const lost = { path: MEMBERS, method: 'POST', cutAfter: 0, times: 1 };
  service.faults.add(lost);
  expect(await enrollAndStartOutreach(ASSISTANT, [one!.id])).toMatchObject({ startedCompanyIds: [one!.id] });
  service.faults.add(lost);
  service.faults.add({ path: START, status: 500, times: 2 });
  await enrollAndStartOutreach(ASSISTANT, [two!.id]);
  expect(inPool()).not.toContain(two!.id);
});

it('later removes companies that were added although the user was told otherwise', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const [one] = availableCompanies(1);
  const heal = service.faults.add({ path: MEMBERS, method: 'POST', offline: true, afterwards: true });
  const ended = vi.fn();
  void enrollAndStartOutreach(ASSISTANT, [one!.id]).then(ended);
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(5000);
    expect(ended.mock.calls).toMatchObject([[{ hasChangedPool: false, tone: 'error' }]]);
  });
  expect(inPool()).toContain(one!.id);
  heal();
  await resumeUnfinishedEnrolments(ASSISTANT);
  expect(inPool()).not.toContain(one!.id);
});

it('gives up after two minutes if the service never answers', async () => {
  vi.useFakeTimers();
  const [one] = availableCompanies(1);
  service.faults.add({ path: MEMBERS, method: 'POST', slow: 3_600_000 });
  const ended = vi.fn();
  void enrollAndStartOutreach(ASSISTANT, [one!.id]).then(ended);
  await vi.advanceTimersByTimeAsync(130_000);
  expect(ended.mock.calls).toMatchObject([[{ hasChangedPool: false, tone: 'error' }]]);
});

it('does not remove a member whose repeated addition was refused', async () => {
  const [one] = availableCompanies(1);
  await addOutreachPoolMembers(ASSISTANT, [one!.id]);
  service.faults.add({ path: MEMBERS, method: 'POST', offline: true, times: 1 });
  service.faults.add({ path: MEMBERS, method: 'POST', status: 403 });
  expect(await enrollAndStartOutreach(ASSISTANT, [one!.id])).toMatchObject({ hasChangedPool: false });
  expect(await resumeUnfinishedEnrolments(ASSISTANT)).toBeNull();
  expect(inPool()).toContain(one!.id);
});

it.each([
  ['lost', { cutAfter: 0 }],
  ['empty', { afterwards: true, body: {} }],
  ['without ids', { afterwards: true, body: { items: [{ ok: true }] } }],
])('does not remove started companies if the response was %s', async (_, fault) => {
  const [one] = availableCompanies(1);
  service.faults.add({ path: START, ...fault, times: 1 });
  const result = await enrollAndStartOutreach(ASSISTANT, [one!.id]);
  expect(result).toMatchObject({ startedCompanyIds: [one!.id], tone: 'success' });
  expect(inPool()).toContain(one!.id);
});

it('neither starts nor removes companies that have a plan already, whatever their status', async () => {
  const [one, two] = availableCompanies(2).map(({ id }) => id);
  service.faults.add({ path: START, offline: true, times: 1 });
  const items = [{ company_basic_id: one, plan: { steps: [] } }, { company_basic_id: two }];
  service.faults.add({ path: '/agents/:id/outreach-pool', body: { data: { items, total: 2 } } });
  expect(await enrollAndStartOutreach(ASSISTANT, [one, two])).toMatchObject({ tone: 'success' });
  expect(service.sent(`POST ${START}`).at(-1)).toMatchObject({ company_basic_ids: [two] });
  expect(inPool()).toEqual(expect.arrayContaining([one, two]));
  const { length } = service.sent(`POST ${START}`);
  service.faults.add({ path: START, body: {}, times: 1 });
  expect(await startOutreachForCompanies(ASSISTANT, [one!])).toMatchObject({ startedCompanyIds: [one] });
  expect(service.sent(`POST ${START}`)).toHaveLength(length + 1);
});

it('does not start companies again that the service has promised to start later', async () => {
  const [one] = availableCompanies(1);
  service.faults.add({ path: START, status: 202, body: { batch_id: 'b' } });
  expect(await enrollAndStartOutreach(ASSISTANT, [one!.id])).toMatchObject({ startedCompanyIds: [one!.id] });
  expect(service.sent(`POST ${START}`)).toHaveLength(1);
});

it('does not start companies again after a 504, since the service may still start them', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const [one] = availableCompanies(1);
  await addOutreachPoolMembers(ASSISTANT, [one!.id]);
  service.faults.add({ path: START, status: 504, times: 1 });
  const ended = vi.fn();
  void startOutreachForCompanies(ASSISTANT, [one!.id]).then(ended);
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(5000);
    expect(ended.mock.calls).toMatchObject([[{ failedCompanyIds: [one!.id] }]]);
  });
  expect(service.sent(`POST ${START}`)).toHaveLength(1);
});

it('ignores invalid records in the response; companies without a result were added', async () => {
  const [one, two] = availableCompanies(2);
  const data = [null, { company_basic_id: String(one!.id), action: 'added', detail: null }];
  service.faults.add({
    path: MEMBERS,
    afterwards: true,
    body: { data },
    times: 1,
  });
  const result = await enrollAndStartOutreach(ASSISTANT, [one!.id]);
  expect(result).toMatchObject({ startedCompanyIds: [one!.id], message: '已加入触达池并启动' });
  const added = { data: [{ company_basic_id: two!.id }] };
  service.faults.add({ path: MEMBERS, afterwards: true, body: added, times: 1 });
  service.faults.add({ path: START, status: 500, times: 2 });
  await enrollAndStartOutreach(ASSISTANT, [two!.id]);
  expect(inPool()).not.toContain(two!.id);
});

it('removes companies later if they could be neither started nor removed, except those started meanwhile', async () => {
  const [one, two] = availableCompanies(2).map(({ id }) => id);
  service.faults.add({ path: START, status: 503, times: 2 });
  service.faults.add({ path: MEMBERS, method: 'DELETE', status: 503, times: 1 });
  expect(await enrollAndStartOutreach(ASSISTANT, [one!, two!])).toMatchObject({ isAnyStarted: false });
  expect(inPool()).toEqual(expect.arrayContaining([one, two]));
  await startOutreachForCompanies(ASSISTANT, [two!]);
  // The service needs a moment to plan its mails.
  service.clock.advance(HOUR);
  expect(await resumeUnfinishedEnrolments(ASSISTANT)).toBeNull();
  expect(inPool()).not.toContain(one);
  expect(inPool()).toContain(two);
});

it('still starts companies if the client is closed while it removes others', async () => {
  const [unremoved, unstarted] = availableCompanies(2).map(({ id }) => id);
  await addOutreachPoolMembers(ASSISTANT, [unremoved!, unstarted!]);
  addUnfinished(ASSISTANT, 'unremoved', [unremoved!]);
  addUnfinished(ASSISTANT, 'unstarted', [unstarted!]);
  service.hold('DELETE /agents/:id/outreach-pool/members');
  void resumeUnfinishedEnrolments(ASSISTANT);
  await vi.waitFor(() => expect(readUnfinished(ASSISTANT, 'unremoved')).toEqual([]));
  expect(await resumeUnfinishedEnrolments(ASSISTANT)).toMatchObject({ tone: 'success' });
  expect(service.sent(`POST ${START}`)).toMatchObject([{ company_basic_ids: [unstarted] }]);
});

it("shows the service's own reason for a failed start, or why the assistant could not be read", async () => {
  const [one] = availableCompanies(1);
  const items = [{ company_basic_id: one!.id, ok: false, error: null, message: '邮箱今天已经发满' }];
  service.faults.add({ path: START, status: 207, body: { items } });
  const result = await enrollAndStartOutreach(ASSISTANT, [one!.id]);
  expect(result).toMatchObject({ isAnyStarted: false, message: expect.stringContaining('发满') as string });
  service.faults.add({ path: '/agents/:id', method: 'GET', status: 403 });
  const { message } = await enrollAndStartOutreach(ASSISTANT, [one!.id]);
  expect(message).toBe('启动失败，未加入触达池：没有权限执行此操作');
});

test.each([
  ['companies missing from the results failed', 200, { items: [{ company_basic_id: 1, ok: true }] }, [2, 3]],
  ['missing ones start later after a 202', 202, { items: [{ company_basic_id: 1, ok: false }] }, [1]],
  ['all start later after a 202 with a batch id', 202, { batch_id: 'b' }, []],
  ['without results, all failed', 200, {}, [1, 2, 3]],
  ['also after a 202 without a batch id', 202, {}, [1, 2, 3]],
  ['also after a 200 with a batch id', 200, { batch_id: 'b' }, [1, 2, 3]],
  [
    'a company with several results failed if one of them did',
    207,
    { items: [1, 1, 2, 3].map((id, index) => ({ company_basic_id: id, ok: index > 0 })) },
    [1],
  ],
])('%s', (_, status, data, failedIds) => {
  expect(outcomeOfStart([1, 2, 3], { data, status }).failedIds).toEqual(failedIds);
});

const row = (action: string, detail?: string) => ({ company_basic_id: 1, action, ...(detail && { detail }) });
it('lists the reasons why companies were rejected', () => {
  const rows = [row('rejected'), row('rejected', 'no_key_contact'), row('rejected', 'in_other_pool')];
  expect(rejectionNote([...rows, row('rejected', 'no_key_contact_email'), row('added')], [1])).toBe(
    '2 家没有关键联系人，未加入触达池；1 家关键联系人没有邮箱（未解锁也算），未加入触达池；1 家已在其他触达池，未加入触达池',
  );
  expect(rejectionNote([row('added'), row('unchanged')], [1])).toBeUndefined();
  expect(rejectionNote([row('added')], [1, 2, 3])).toBe('2 家未加入触达池');
  expect(rejectionNote([row('rejected', 'not_found')], [1])).toBe('1 家未加入触达池');
});

it('reads the complete pool or fails', async () => {
  const [member] = poolOf(service.world, ASSISTANT);
  const [company] = ownCompanies();
  // More than the service returns at once.
  for (let id = 100_000; id < 100_200; id += 1) {
    service.world.get(companies).push({ ...company!, id });
    service.world.get(members).push({ ...member!, company_basic_id: id });
  }
  const { data } = await loadAllPoolCompanyIds(ASSISTANT);
  expect(data).toHaveLength(inPool().length);
  service.faults.add({ path: '/agents/:id/outreach-pool', status: 500 });
  expect(await loadAllPoolCompanyIds(ASSISTANT)).toMatchObject({ status: 500 });
});
