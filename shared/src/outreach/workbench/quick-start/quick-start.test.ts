import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { createAuthStore } from '@/core/auth/auth-store';
import { Toast } from '@/platform/toast';
import { agents } from '../../../../../service/agents/seed';
import { testService } from '../../../../../service/testing';
import { pickSignatureImage } from '../../pick-agent-image';
import { createQuickStart } from './create-quick-start';
import { applyGeneratedDraft, buildInitialDraft, clampQuickStartPoolCapacity } from './draft';
import { keepQuickStart } from './kept-quick-start';
import { startOptions } from './options';
import { findDraftProblem } from './request';
import type { QuickStartHost } from './state';

const service = testService({ as: 'complete' });
const notice = vi.spyOn(Toast, 'show');
const known = { mailboxes: [], tier: { limit: 30, label: '高级' } };
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  vi.useRealTimers();
  notice.mockClear();
});

function begin() {
  const host = {
    known,
    layout: 'split',
    isShown: true,
    hasLeft: () => false,
    showField: vi.fn(),
    forget: vi.fn(),
    refreshAgents: vi.fn(async (): Promise<readonly unknown[]> => created()),
    onCompleted: vi.fn(),
  } satisfies QuickStartHost;
  const quickStart = createQuickStart(host);
  const now = () => quickStart.store.getState();
  const write = () => quickStart.update({ agentName: ' 北欧照明 ', targetProfileDescription: '灯具批发商' });
  return { host, quickStart, now, write };
}
/** What was asked for arrives, and is done by the time somebody looks again. */
const finish = async () => {
  await vi.advanceTimersByTimeAsync(1100);
  service.clock.advance(10_000);
  await vi.advanceTimersByTimeAsync(3300);
};
const told = () => notice.mock.calls.map(([{ text1 }]) => text1);
const created = () => service.world.get(agents).filter(({ name }) => name === '北欧照明');
const SUBMIT = 'POST /outreach/agents/quick-start';

const auth = createAuthStore();
auth.setState({ authData: { userId: 'ann', accessToken: '', refreshToken: '', expiresAt: new Date() } });
const stops: (() => void)[] = [];
afterEach(() => stops.splice(0).forEach((stop) => stop()));
async function start() {
  const begun = begin();
  stops.push(keepQuickStart(begun.quickStart, auth, begun.host.forget)!.stop);
  await vi.advanceTimersByTimeAsync(10);
  return begun;
}
const close = () => window.dispatchEvent(new Event('pagehide'));

it.each([
  [0, 20, 20],
  [120.4, null, 120],
  [80, 30, 30],
  ['30', null, 50],
])('a capacity of %s below a limit of %s is %s', (value, limit, expected) => {
  expect(clampQuickStartPoolCapacity(value, limit)).toBe(expected);
});

it('takes a drafted configuration as it is, and completes what it leaves out', () => {
  const step = { id: '', title: '', content_points: ['交期'] };
  const draft = applyGeneratedDraft({ source: 'kb', pool_capacity: 80, email_steps: [step as never] }, known);
  expect(draft).toMatchObject({ sourceLabel: '依据：企业档案', poolCapacity: 30, workHours: '09:00-18:00' });
  expect(draft.emailSteps).toMatchObject([
    { id: 'step-1', title: '', goal: '介绍身份和产品', content_points: ['交期'] },
  ]);
});

it('shows a draft for which no mails and days were written', async () => {
  const draft = { source: 'kb', agent_name: 'Kai', email_steps: null, workdays: null };
  const path = '/outreach/agents/config:generate/status';
  service.faults.add({ path, body: { data: { status: 'done', draft } } });
  const { quickStart, now } = begin();
  void quickStart.generate('kb');
  await finish();
  expect(now()).toMatchObject({ phase: 'preview', draft: { agentName: 'Kai', workdays: [1, 2, 3, 4, 5] } });
});

it('says what is missing, and what the membership does not allow', () => {
  const draft = { ...buildInitialDraft(known), targetProfileDescription: '灯具批发商' };
  const textOf = (change: object) => findDraftProblem({ ...draft, ...change }, known.tier)?.text;
  expect(textOf({})).toBeUndefined();
  expect(textOf({ agentName: ' ' })).toBe('请填写助手名称');
  expect(textOf({ poolCapacity: 40 })).toBe('最大同时触达数不能超过当前会员等级（高级）上限 30 家');
});

it('creates no assistant while the picture of its signature is being uploaded', async () => {
  const { quickStart, write } = begin();
  write();
  const uploading = pickSignatureImage('u-complete', new File(['x'], 'logo.png', { type: 'image/png' }));
  await quickStart.submit();
  expect(told()).toEqual(['签名图片上传中，请稍候']);
  await vi.runAllTimersAsync();
  await uploading;
  await vi.runAllTimersAsync();
  void quickStart.submit();
  await vi.waitFor(() => expect(service.sent(SUBMIT)).toHaveLength(1));
});

it('never takes a failed check for an empty account', () => {
  const facts = {
    draft: { companyBasicIds: [], seaGroupIds: [2, 3] },
    layout: 'split' as const,
    isFormShown: false,
  };
  const deeds = (readiness: Parameters<typeof startOptions>[0]['readiness']) =>
    startOptions({ ...facts, readiness }).map(({ badge, footer }) => [badge, footer.deed]);
  expect(deeds('failed').slice(0, 2)).toEqual([
    ['暂时未知', 'retry'],
    ['暂时未知', 'retry'],
  ]);
  expect(deeds({ kb_ready: false, eligible_prospect_count: 12 }).slice(0, 2)).toEqual([
    ['尚未建立', 'knowledge'],
    ['12 位潜客', 'generate'],
  ]);
});

test('a draft that fails takes nothing away that was typed; one that comes is confirmed before mails go out alone', async () => {
  const { quickStart, now, write, host } = begin();
  write();
  const status = '/outreach/agents/config:generate/status';
  service.faults.add({ path: status, body: { data: { status: 'failed', error: '档案太短' } }, times: 1 });
  quickStart.follow({ isShown: false });
  await quickStart.generate('kb');
  expect(now().generating.error).toBe('档案太短');
  // Whoever has gone on to another page does not see it stand there.
  expect(told()).toEqual(['智能触达：档案太短']);
  quickStart.follow({ isShown: true });
  quickStart.fillInInstead();
  expect(now()).toMatchObject({
    phase: 'choose',
    isFormOpen: true,
    draft: { targetProfileDescription: '灯具批发商' },
  });

  const draft = {
    source: 'kb',
    agent_name: '北欧照明',
    target_profile_description: '批发商',
    execution_mode: 'full_auto',
  };
  service.faults.add({ path: status, body: { data: { status: 'done', draft } }, times: 1 });
  quickStart.update({ companyBasicIds: [5001] });
  await quickStart.generate('kb');
  expect(now().phase).toBe('preview');
  await quickStart.submit();
  expect(now()).toMatchObject({ phase: 'preview', auto: 'asking' });
  expect(service.sent(SUBMIT)).toEqual([]);
  quickStart.confirmAuto(true);
  await finish();
  expect(host.onCompleted).toHaveBeenCalledOnce();
  // The draft does not say for whom it is.
  expect(service.sent(SUBMIT)).toMatchObject([{ execution_mode: 'full_auto', company_basic_ids: [5001] }]);
});

test('chosen customers stay chosen when a draft names nobody, and when the form is filled in instead', async () => {
  const { quickStart, now } = begin();
  quickStart.update({ companyBasicIds: [5001], seaGroupIds: [2] });
  const draft = { agent_name: '北欧照明', sea_group_ids: null, company_basic_ids: [] };
  const body = { data: { status: 'done', draft } };
  service.faults.add({ path: '/outreach/agents/config:generate/status', body, times: 1 });
  await quickStart.generate('prospects');
  const chosen = { companyBasicIds: [5001], seaGroupIds: [2] };
  expect(now().draft).toMatchObject({ ...chosen, source: 'prospects' });
  quickStart.fillInInstead();
  expect(now().draft).toMatchObject({ ...chosen, source: 'manual' });
});

test('words that a drafted configuration has replaced can be brought back', async () => {
  const { quickStart, now, write } = begin();
  write();
  const body = { data: { status: 'done', draft: { source: 'kb', target_profile_description: '批发商' } } };
  service.faults.add({ path: '/outreach/agents/config:generate/status', body, times: 1 });
  await quickStart.generate('kb');
  expect(now().draft.targetProfileDescription).toBe('批发商');
  Toast.getState().message?.props?.action?.onPress();
  expect(now()).toMatchObject({ phase: 'choose', isFormOpen: true });
  expect(now().draft.targetProfileDescription).toBe('灯具批发商');
});

test('a first mailbox that is bound while an assistant is prepared is the one it sends from; one that was taken out stays out', () => {
  const { quickStart, now, write } = begin();
  write();
  const learn = (id: number | null) => {
    quickStart.follow({ known: { ...known, readiness: { default_email_account_id: id } as never } });
    quickStart.learn();
    return now().draft.emailAccountId;
  };
  expect([learn(null), learn(5)]).toEqual([null, 5]);
  quickStart.update({ emailAccountId: null });
  expect(learn(5)).toBeNull();
});

test('"恢复默认值" can be taken back, with the mails written before and the name typed since', () => {
  const { quickStart, now } = begin();
  const emailSteps = now().draft.emailSteps.slice(1);
  quickStart.update({ emailSteps, workdays: [6] });
  quickStart.restoreDefaults();
  expect(now().draft.emailSteps).toHaveLength(emailSteps.length + 1);
  quickStart.update({ agentName: '北欧照明' });
  Toast.getState().message?.props?.action?.onPress();
  expect(now().draft).toMatchObject({ agentName: '北欧照明', emailSteps, workdays: [6] });
});

test('a creation that was left goes on to its end, whatever else is begun, and makes one assistant', async () => {
  const { quickStart, now, write, host } = begin();
  write();
  const first = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.leaveCreation();
  expect(told()).toContain('创建仍在后台进行，完成后会打开新助手');
  const drafting = quickStart.generate('kb');
  await vi.advanceTimersByTimeAsync(1100);
  expect(now().phase).toBe('generating');
  quickStart.fillInInstead();
  await quickStart.submit();
  expect(now().phase).toBe('submitting');
  await finish();
  await Promise.all([first, drafting]);
  expect(created()).toHaveLength(1);
  expect(host.onCompleted.mock.calls).toMatchObject([[created()[0]?.id, { status: 'succeeded' }]]);
});

test('what is written while an assistant is being created stays for another one, also after a restart', async () => {
  const { quickStart, now, write, host } = await start();
  write();
  const creating = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.leaveCreation();
  quickStart.update({ targetProfileDescription: '工程商' });
  close();
  expect((await start()).now()).toMatchObject({ job: null, draft: { targetProfileDescription: '工程商' } });

  await quickStart.submit();
  await finish();
  await creating;
  expect(service.sent(SUBMIT)).toMatchObject([{ target_profile_description: '灯具批发商' }]);
  expect(now()).toMatchObject({
    phase: 'choose',
    isUnsent: true,
    draft: { targetProfileDescription: '工程商' },
  });
  expect([host.forget.mock.calls, host.onCompleted.mock.calls]).toEqual([[], []]);
  expect(told().at(-1)).toMatch(/^已创建「北欧照明」.*之后写的内容没有用上/);
  void quickStart.submit();
  await finish();
  const keys = service.sent(SUBMIT).map((body) => (body as { idempotency_key: string }).idempotency_key);
  expect(new Set(keys).size).toBe(2);
});

test('a draft that is sent again, changed, after the time limit is not reported as the one that was created', async () => {
  const { quickStart, now, write } = begin();
  write();
  const running = { data: { status: 'running', step: 'creating_agent' } };
  const heal = service.faults.add({ path: '/outreach/agents/quick-start/:job', body: running });
  const first = quickStart.submit();
  await vi.advanceTimersByTimeAsync(100 * 1100);
  await first;
  expect(now().creating.error).toMatch(/^后台处理耗时较长/);
  heal();
  quickStart.update({ targetProfileDescription: '工程商' });
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toHaveLength(1);
  expect(told().at(-1)).toMatch(/之后写的内容没有用上/);
  expect(now().draft.targetProfileDescription).toBe('工程商');
});

test.each([
  { afterwards: true, offline: true, name: 'was carried out', made: '灯具批发商', isLeft: true },
  { offline: true, name: 'never arrived', made: '工程商', isLeft: false },
])('a changed draft after a request that $name is told as the assistant has it', async (attempt) => {
  const { name: _, made, isLeft, ...fault } = attempt;
  const { quickStart, now, write } = begin();
  write();
  service.faults.add({ path: '/outreach/agents/quick-start', method: 'POST', times: 4, ...fault });
  const first = quickStart.submit();
  await vi.advanceTimersByTimeAsync(7000);
  await first;
  expect(now().creating.error).toBeTruthy();
  quickStart.update({ targetProfileDescription: '工程商' });
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toMatchObject([{ prompt_slots: { prospect: { target_profile_description: made } } }]);
  expect(told().at(-1)?.includes('之后写的内容没有用上')).toBe(isLeft);
  expect(now().isUnsent).toBe(isLeft);
});

test('a draft generated after a request whose answer was lost makes no second assistant', async () => {
  const { quickStart, write } = begin();
  write();
  service.faults.add({ path: SUBMIT.slice(5), method: 'POST', times: 4, afterwards: true, offline: true });
  const unheard = quickStart.submit();
  await vi.advanceTimersByTimeAsync(7000);
  await unheard;
  const draft = { agent_name: '北欧照明', target_profile_description: '批发商' };
  const path = '/outreach/agents/config:generate/status';
  service.faults.add({ path, body: { data: { status: 'done', draft } }, times: 1 });
  await quickStart.generate('kb');
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toHaveLength(1);
  expect(told().at(-1)).toMatch(/之后写的内容没有用上/);
});

test('a draft that was changed after a restart is not reported as the assistant of the one sent before', async () => {
  const first = await start();
  first.write();
  service.faults.add({ path: SUBMIT.slice(5), method: 'POST', times: 4, afterwards: true, offline: true });
  const unheard = first.quickStart.submit();
  await vi.advanceTimersByTimeAsync(7000);
  await unheard;
  close();
  const { quickStart, now } = await start();
  quickStart.update({ targetProfileDescription: '工程商' });
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toMatchObject([
    { prompt_slots: { prospect: { target_profile_description: '灯具批发商' } } },
  ]);
  expect(told().at(-1)).toMatch(/之后写的内容没有用上/);
  expect(now()).toMatchObject({ isUnsent: true, draft: { targetProfileDescription: '工程商' } });
});

test('a failure is told to whoever is elsewhere; a retry is the same request; addresses for notices are saved with the new assistant', async () => {
  const { quickStart, now, write, host } = begin();
  write();
  const { scheduleSettings } = now().draft;
  const notification = {
    ...scheduleSettings.notification,
    notify_email_enabled: true,
    notify_email: 'lin@lanche.example',
  };
  quickStart.update({ scheduleSettings: { ...scheduleSettings, notification } });
  const failed = { data: { status: 'failed', error_message: '稍后再试' } };
  service.faults.add({ path: '/outreach/agents/quick-start/:job', body: failed, times: 1 });
  quickStart.follow({ isShown: false });
  await quickStart.submit();
  expect(now().creating.error).toBe('稍后再试');
  expect(told()).toEqual(['助手没有创建成功：稍后再试']);
  quickStart.follow({ isShown: true });
  host.refreshAgents.mockResolvedValueOnce([]);
  const done = quickStart.submit();
  await finish();
  await done;
  const keys = service.sent(SUBMIT).map((body) => (body as { idempotency_key: string }).idempotency_key);
  expect(new Set(keys).size).toBe(1);
  const [agent] = created();
  expect(service.sent(`PUT /agents/${agent?.id}/schedule`)).toMatchObject([{ notification, enabled: true }]);
  // Once more after the list could not be read.
  expect(host.refreshAgents).toHaveBeenCalledTimes(2);
  expect(told().at(-1)).toBe('已创建「北欧照明」，绑定发信邮箱后即可开始发信');
});

test('an assistant whose notices could not be saved is not told as a whole success', async () => {
  const { quickStart, now, write } = begin();
  write();
  const { scheduleSettings } = now().draft;
  const notification = { ...scheduleSettings.notification, notify_email: 'lin@lanche.example' };
  quickStart.update({ scheduleSettings: { ...scheduleSettings, notification } });
  service.faults.add({ path: '/agents/:id/schedule', method: 'PUT', status: 403 });
  const done = quickStart.submit();
  await finish();
  await done;
  expect(told().at(-1)).toMatch(/^已创建「北欧照明」.*通知与执行策略保存失败/);
});

test('what is begun outlives a restart, without its secrets, until an assistant is made of it', async () => {
  const first = await start();
  first.quickStart.openForm();
  first.write();
  const { scheduleSettings } = first.now().draft;
  const notification = {
    ...scheduleSettings.notification,
    notify_wecom_webhook_url: 'https://robot.example',
  };
  first.quickStart.update({ scheduleSettings: { ...scheduleSettings, notification } });
  close();
  expect(Object.values(localStorage).join(' ')).not.toContain('robot.example');

  const second = await start();
  expect(second.now()).toMatchObject({
    isFormOpen: true,
    draft: { agentName: ' 北欧照明 ', targetProfileDescription: '灯具批发商' },
  });
  const creating = second.quickStart.submit();
  await finish();
  await creating;
  expect(created()).toHaveLength(1);
  close();
  expect((await start()).now()).toMatchObject({ isFormOpen: false, draft: { targetProfileDescription: '' } });
});

test('two windows write the same draft, until one of them has an assistant made of it', async () => {
  const [one, other] = [await start(), await start()];
  one.write();
  close();
  await vi.advanceTimersByTimeAsync(10);
  other.quickStart.update({ signature: 'Ann' });
  close();
  await vi.advanceTimersByTimeAsync(10);
  expect(one.now().draft).toMatchObject({ targetProfileDescription: '灯具批发商', signature: 'Ann' });

  const creating = one.quickStart.submit();
  await finish();
  await creating;
  expect(other.now()).toMatchObject({ isUnsent: false, draft: { targetProfileDescription: '' } });
});

test('a creation that a restart has interrupted is followed to its end, and one whose answer was not heard is asked for once', async () => {
  const first = await start();
  first.write();
  void first.quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  close();
  const second = await start();
  expect(second.now().phase).toBe('submitting');
  await finish();
  expect(second.host.onCompleted).toHaveBeenCalledWith(created()[0]?.id, expect.anything());

  const third = await start();
  third.write();
  service.faults.add({ path: '/outreach/agents/quick-start', method: 'POST', cutAfter: 0, times: 4 });
  const unheard = third.quickStart.submit();
  await vi.advanceTimersByTimeAsync(7000);
  await unheard;
  close();
  const fourth = await start();
  expect(fourth.now()).toMatchObject({ phase: 'choose', draft: { agentName: ' 北欧照明 ' } });
  const creating = fourth.quickStart.submit();
  await finish();
  await creating;
  expect(created()).toHaveLength(2);
});

test.each(['failed', 'succeeded'])(
  'what was sent the day before comes back only if no assistant was made of it: %s',
  async (status) => {
    const first = await start();
    first.write();
    void first.quickStart.submit();
    await vi.advanceTimersByTimeAsync(1100);
    close();
    const DAY = 86_400_000;
    const day = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + DAY);
    const data = { status, error_message: '小鱼干不足' };
    service.faults.add({ path: '/outreach/agents/quick-start/:job', body: { data } });
    const { agentName } = (await start()).now().draft;
    day.mockRestore();
    expect(agentName === ' 北欧照明 ').toBe(status === 'failed');
    expect(told().join().includes('助手没有创建成功：小鱼干不足')).toBe(status === 'failed');
  },
);
