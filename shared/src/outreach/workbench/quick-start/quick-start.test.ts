import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { createAuthStore } from '@/core/auth/auth-store';
import { Toast } from '@/platform/toast';
import { agents } from '../../../../../service/agents/seed';
import type { Fault } from '../../../../../service/core/faults';
import { testService } from '../../../../../service/testing';
import { pickSignatureImage } from '../../pick-agent-image';
import { createQuickStart } from './create-quick-start';
import { applyGeneratedDraft, buildInitialDraft, clampQuickStartPoolCapacity } from './draft';
import { persistQuickStart } from './persist-quick-start';
import { startOptions } from './options';
import { findDraftProblem } from './request';
import type { QuickStartProps } from './state';

const service = testService({ as: 'complete' });
const notice = vi.spyOn(Toast, 'show');
const userData = { mailboxes: [], tier: { limit: 30, label: '高级' } };
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  notice.mockClear();
});

function createHarness() {
  const props = {
    userData,
    layout: 'split',
    isMounted: true,
    isSignedOut: () => false,
    showField: vi.fn(),
    discard: vi.fn(),
    refreshAgents: vi.fn(async (): Promise<readonly unknown[]> => created()),
    onCompleted: vi.fn(),
  } satisfies QuickStartProps;
  const quickStart = createQuickStart(props);
  const current = () => quickStart.store.getState();
  const write = () => quickStart.update({ agentName: ' 北欧照明 ', targetProfileDescription: '灯具批发商' });
  return { props, quickStart, now: current, write };
}
/** Lets the service complete the running jobs, and the client notice it. */
const finish = async () => {
  await vi.advanceTimersByTimeAsync(1100);
  service.clock.advance(10_000);
  await vi.advanceTimersByTimeAsync(3300);
};
const toastTexts = () => notice.mock.calls.map(([{ text1 }]) => text1);
const created = () => service.world.get(agents).filter(({ name }) => name === '北欧照明');
const SUBMIT = 'POST /outreach/agents/quick-start';
/** Submits the draft while no response arrives, until the client gives up. */
async function submitUnanswered(
  { submit }: ReturnType<typeof createQuickStart>,
  fault: Partial<Fault> = { afterwards: true, offline: true },
) {
  const heal = service.faults.add({ path: '/outreach/agents/quick-start', method: 'POST', ...fault });
  const submitted = submit();
  await vi.advanceTimersByTimeAsync(30_000);
  await submitted;
  heal();
}

const auth = createAuthStore();
auth.setState({ authData: { userId: 'ann', accessToken: '', refreshToken: '', expiresAt: new Date() } });
const stops: (() => void)[] = [];
afterEach(() => stops.splice(0).forEach((stop) => stop()));
async function openScreen() {
  const harness = createHarness();
  stops.push(persistQuickStart(harness.quickStart, auth, harness.props.discard)!.stop);
  await vi.advanceTimersByTimeAsync(10);
  return harness;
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

it('fills the gaps of a generated draft with defaults', () => {
  const step = { id: '', title: '', content_points: ['交期'] };
  const draft = applyGeneratedDraft(
    { source: 'kb', pool_capacity: 80, email_steps: [step as never] },
    userData,
  );
  expect(draft).toMatchObject({ sourceLabel: '依据：企业档案', poolCapacity: 30, workHours: '09:00-18:00' });
  expect(draft.emailSteps).toMatchObject([
    { id: 'step-1', title: '', goal: '介绍身份和产品', content_points: ['交期'] },
  ]);
});

it('accepts a generated draft without mails and workdays', async () => {
  const draft = { source: 'kb', agent_name: 'Kai', email_steps: null, workdays: null };
  const path = '/outreach/agents/config:generate/status';
  service.faults.add({ path, body: { data: { status: 'done', draft } } });
  const { quickStart, now } = createHarness();
  void quickStart.generate('kb');
  await finish();
  expect(now()).toMatchObject({ phase: 'preview', draft: { agentName: 'Kai', workdays: [1, 2, 3, 4, 5] } });
});

it('reports missing fields and membership limits', () => {
  const draft = { ...buildInitialDraft(userData), targetProfileDescription: '灯具批发商' };
  const textOf = (change: object) => findDraftProblem({ ...draft, ...change }, userData.tier)?.text;
  expect(textOf({})).toBeUndefined();
  expect(textOf({ agentName: ' ' })).toBe('请填写助手名称');
  expect(textOf({ poolCapacity: 40 })).toBe('最大同时触达数不能超过当前会员等级（高级）上限 30 家');
});

it('does not create an assistant during the upload of its signature picture', async () => {
  const { quickStart, write } = createHarness();
  write();
  const uploading = pickSignatureImage('u-complete', new File(['x'], 'logo.png', { type: 'image/png' }));
  await quickStart.submit();
  expect(toastTexts()).toEqual(['签名图片上传中，请稍候']);
  await vi.runAllTimersAsync();
  await uploading;
  await vi.runAllTimersAsync();
  void quickStart.submit();
  await vi.waitFor(() => expect(service.sent(SUBMIT)).toHaveLength(1));
});

it('distinguishes a failed readiness check from missing data', () => {
  const facts = {
    draft: { companyBasicIds: [], seaGroupIds: [2, 3] },
    layout: 'split' as const,
    isFormShown: false,
  };
  const footerActions = (readiness: Parameters<typeof startOptions>[0]['readiness']) =>
    startOptions({ ...facts, readiness }).map(({ badge, footer }) => [badge, footer.action]);
  expect(footerActions('failed').slice(0, 2)).toEqual([
    ['暂时未知', 'retry'],
    ['暂时未知', 'retry'],
  ]);
  expect(footerActions({ kb_ready: false, eligible_prospect_count: 12 }).slice(0, 2)).toEqual([
    ['尚未建立', 'knowledge'],
    ['12 位潜客', 'generate'],
  ]);
});

test('keeps the input after a failed draft, and asks before enabling automatic sending', async () => {
  const { quickStart, now, write, props } = createHarness();
  write();
  const status = '/outreach/agents/config:generate/status';
  service.faults.add({ path: status, body: { data: { status: 'failed', error: '档案太短' } }, times: 1 });
  quickStart.updateProps({ isMounted: false });
  await quickStart.generate('kb');
  expect(now().generating.error).toBe('档案太短');
  // The user is on another page and does not see the error here.
  expect(toastTexts()).toEqual(['智能触达：档案太短']);
  quickStart.updateProps({ isMounted: true });
  quickStart.switchToManual();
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
  quickStart.update({ companyBasicIds: [104] });
  await quickStart.generate('kb');
  expect(now().phase).toBe('preview');
  await quickStart.submit();
  expect(now()).toMatchObject({ phase: 'preview', fullAutoConsent: 'asking' });
  expect(service.sent(SUBMIT)).toEqual([]);
  quickStart.confirmAuto(true);
  await finish();
  expect(props.onCompleted).toHaveBeenCalledOnce();
  // The draft does not name any companies.
  expect(service.sent(SUBMIT)).toMatchObject([{ execution_mode: 'full_auto', company_basic_ids: [104] }]);
});

test('keeps the selected customers for a draft without any, and in the manual form', async () => {
  const { quickStart, now } = createHarness();
  quickStart.update({ companyBasicIds: [5001], seaGroupIds: [2] });
  const draft = { agent_name: '北欧照明', sea_group_ids: null, company_basic_ids: [] };
  const body = { data: { status: 'done', draft } };
  service.faults.add({ path: '/outreach/agents/config:generate/status', body, times: 1 });
  await quickStart.generate('prospects');
  const chosen = { companyBasicIds: [5001], seaGroupIds: [2] };
  expect(now().draft).toMatchObject({ ...chosen, source: 'prospects' });
  quickStart.switchToManual();
  expect(now().draft).toMatchObject({ ...chosen, source: 'manual' });
});

test('undoes the replacement of user input by a generated draft', async () => {
  const { quickStart, now, write } = createHarness();
  write();
  const body = { data: { status: 'done', draft: { source: 'kb', target_profile_description: '批发商' } } };
  service.faults.add({ path: '/outreach/agents/config:generate/status', body, times: 1 });
  await quickStart.generate('kb');
  expect(now().draft.targetProfileDescription).toBe('批发商');
  Toast.getState().message?.props?.action?.onPress();
  expect(now()).toMatchObject({ phase: 'choose', isFormOpen: true });
  expect(now().draft.targetProfileDescription).toBe('灯具批发商');
});

test('selects a first mailbox connected during the setup, unless the user deselects it', () => {
  const { quickStart, now, write } = createHarness();
  write();
  const loadMailbox = (id: number | null) => {
    quickStart.updateProps({
      userData: { ...userData, readiness: { default_email_account_id: id } as never },
    });
    quickStart.applyLoadedData();
    return now().draft.emailAccountId;
  };
  expect([loadMailbox(null), loadMailbox(5)]).toEqual([null, 5]);
  quickStart.update({ emailAccountId: null });
  expect(loadMailbox(5)).toBeNull();
});

test('undoes "恢复默认值" without losing later edits', () => {
  const { quickStart, now } = createHarness();
  const emailSteps = now().draft.emailSteps.slice(1);
  quickStart.update({ emailSteps, workdays: [6] });
  quickStart.restoreDefaults();
  expect(now().draft.emailSteps).toHaveLength(emailSteps.length + 1);
  quickStart.update({ agentName: '北欧照明' });
  Toast.getState().message?.props?.action?.onPress();
  expect(now().draft).toMatchObject({ agentName: '北欧照明', emailSteps, workdays: [6] });
});

test.each<Partial<Fault>>([{ offline: true }, { status: 503 }, { status: 504, notJson: true }])(
  'creates the assistant after a short outage: %j',
  async (fault) => {
    const { quickStart, now, write } = createHarness();
    write();
    const heal = service.faults.add({ path: '/outreach/agents/quick-start', method: 'POST', ...fault });
    const creating = quickStart.submit();
    await vi.advanceTimersByTimeAsync(5000);
    heal();
    await finish();
    await creating;
    expect(now().creating.error).toBeNull();
    expect(created()).toHaveLength(1);
  },
);

test('completes a creation in the background and creates only one assistant', async () => {
  const { quickStart, now, write, props } = createHarness();
  write();
  const first = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.leaveCreation();
  expect(toastTexts()).toContain('创建仍在后台进行，完成后会打开新助手');
  const drafting = quickStart.generate('kb');
  await vi.advanceTimersByTimeAsync(1100);
  expect(now().phase).toBe('generating');
  quickStart.switchToManual();
  await quickStart.submit();
  expect(now().phase).toBe('submitting');
  await finish();
  await Promise.all([first, drafting]);
  expect(created()).toHaveLength(1);
  expect(props.onCompleted.mock.calls).toMatchObject([[created()[0]?.id, { status: 'succeeded' }]]);
});

test('keeps input made during a creation for another assistant, even after a restart', async () => {
  const { quickStart, now, write, props } = await openScreen();
  write();
  const creating = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.leaveCreation();
  quickStart.update({ targetProfileDescription: '工程商' });
  close();
  expect((await openScreen()).now()).toMatchObject({
    job: null,
    draft: { targetProfileDescription: '工程商' },
  });

  await quickStart.submit();
  await finish();
  await creating;
  expect(service.sent(SUBMIT)).toMatchObject([{ target_profile_description: '灯具批发商' }]);
  expect(now()).toMatchObject({
    phase: 'choose',
    hasUnsubmittedDraft: true,
    draft: { targetProfileDescription: '工程商' },
  });
  expect([props.discard.mock.calls, props.onCompleted.mock.calls]).toEqual([[], []]);
  expect(toastTexts().at(-1)).toMatch(/^已创建「北欧照明」.*之后写的内容没有用上/);
  void quickStart.submit();
  await finish();
  const keys = service.sent(SUBMIT).map((body) => (body as { idempotency_key: string }).idempotency_key);
  expect(new Set(keys).size).toBe(2);
});

test('does not report an edited draft as created if it was resubmitted after a timeout', async () => {
  const { quickStart, now, write } = createHarness();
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
  expect(toastTexts().at(-1)).toMatch(/之后写的内容没有用上/);
  expect(now().draft.targetProfileDescription).toBe('工程商');
});

test.each([
  { afterwards: true, offline: true, name: 'was processed', made: '灯具批发商', isLeft: true },
  { offline: true, name: 'never arrived', made: '工程商', isLeft: false },
])('reports which draft was used after an earlier request that $name', async (attempt) => {
  const { name: _, made, isLeft, ...fault } = attempt;
  const { quickStart, now, write } = createHarness();
  write();
  await submitUnanswered(quickStart, fault);
  expect(now().creating.error).toBeTruthy();
  quickStart.update({ targetProfileDescription: '工程商' });
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toMatchObject([{ prompt_slots: { prospect: { target_profile_description: made } } }]);
  expect(toastTexts().at(-1)?.includes('之后写的内容没有用上')).toBe(isLeft);
  expect(now().hasUnsubmittedDraft).toBe(isLeft);
});

test('keeps the newest draft if the assistant was created from the second of three', async () => {
  const { quickStart, now, write } = createHarness();
  write();
  for (const [profile, afterwards] of [
    ['灯具批发商', false],
    ['工程商', true],
  ] as const) {
    quickStart.update({ targetProfileDescription: profile });
    await submitUnanswered(quickStart, { offline: true, afterwards });
  }
  quickStart.update({ targetProfileDescription: '零售商' });
  const last = quickStart.submit();
  await finish();
  await last;
  expect(created()).toMatchObject([{ prompt_slots: { prospect: { target_profile_description: '工程商' } } }]);
  expect(toastTexts().at(-1)).toMatch(/之后写的内容没有用上/);
  expect(now()).toMatchObject({ hasUnsubmittedDraft: true, draft: { targetProfileDescription: '零售商' } });
});

test('a draft generated after a lost response does not create a second assistant', async () => {
  const { quickStart, write } = createHarness();
  write();
  await submitUnanswered(quickStart);
  const draft = { agent_name: '北欧照明', target_profile_description: '批发商' };
  const path = '/outreach/agents/config:generate/status';
  service.faults.add({ path, body: { data: { status: 'done', draft } }, times: 1 });
  await quickStart.generate('kb');
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toHaveLength(1);
  expect(toastTexts().at(-1)).toMatch(/之后写的内容没有用上/);
});

test('does not report a draft edited after a restart as created from the earlier request', async () => {
  const first = await openScreen();
  first.write();
  await submitUnanswered(first.quickStart);
  close();
  const { quickStart, now } = await openScreen();
  quickStart.update({ targetProfileDescription: '工程商' });
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toMatchObject([
    { prompt_slots: { prospect: { target_profile_description: '灯具批发商' } } },
  ]);
  expect(toastTexts().at(-1)).toMatch(/之后写的内容没有用上/);
  expect(now()).toMatchObject({ hasUnsubmittedDraft: true, draft: { targetProfileDescription: '工程商' } });
});

test('reports a failure on other pages, retries with the same key, and saves the notification settings', async () => {
  const { quickStart, now, write, props } = createHarness();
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
  quickStart.updateProps({ isMounted: false });
  await quickStart.submit();
  expect(now().creating.error).toBe('稍后再试');
  expect(toastTexts()).toEqual(['助手没有创建成功：稍后再试']);
  quickStart.updateProps({ isMounted: true });
  props.refreshAgents.mockResolvedValueOnce([]);
  const done = quickStart.submit();
  await finish();
  await done;
  const keys = service.sent(SUBMIT).map((body) => (body as { idempotency_key: string }).idempotency_key);
  expect(new Set(keys).size).toBe(1);
  const [agent] = created();
  expect(service.sent(`PUT /agents/${agent?.id}/schedule`)).toMatchObject([{ notification, enabled: true }]);
  // Called again because the first reload failed.
  expect(props.refreshAgents).toHaveBeenCalledTimes(2);
  expect(toastTexts().at(-1)).toBe('已创建「北欧照明」，绑定发信邮箱后即可开始发信');
});

test('warns if the notification settings could not be saved', async () => {
  const { quickStart, now, write } = createHarness();
  write();
  const { scheduleSettings } = now().draft;
  const notification = { ...scheduleSettings.notification, notify_email: 'lin@lanche.example' };
  quickStart.update({ scheduleSettings: { ...scheduleSettings, notification } });
  service.faults.add({ path: '/agents/:id/schedule', method: 'PUT', status: 403 });
  const done = quickStart.submit();
  await finish();
  await done;
  expect(toastTexts().at(-1)).toMatch(/^已创建「北欧照明」.*通知与执行策略保存失败/);
});

test('restores a draft after a restart, without secrets, until the assistant is created', async () => {
  const first = await openScreen();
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

  const second = await openScreen();
  expect(second.now()).toMatchObject({
    isFormOpen: true,
    draft: { agentName: ' 北欧照明 ', targetProfileDescription: '灯具批发商' },
  });
  const creating = second.quickStart.submit();
  await finish();
  await creating;
  expect(created()).toHaveLength(1);
  close();
  expect((await openScreen()).now()).toMatchObject({
    isFormOpen: false,
    draft: { targetProfileDescription: '' },
  });
});

test('syncs the draft between two windows until one submits it', async () => {
  const [one, other] = [await openScreen(), await openScreen()];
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
  expect(other.now()).toMatchObject({ hasUnsubmittedDraft: false, draft: { targetProfileDescription: '' } });
});

test('follows a creation after a restart, and resubmits an unconfirmed one only once', async () => {
  const first = await openScreen();
  first.write();
  void first.quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  close();
  const second = await openScreen();
  expect(second.now().phase).toBe('submitting');
  await finish();
  expect(second.props.onCompleted).toHaveBeenCalledWith(created()[0]?.id, expect.anything());

  const third = await openScreen();
  third.write();
  await submitUnanswered(third.quickStart, { cutAfter: 0 });
  close();
  const fourth = await openScreen();
  expect(fourth.now()).toMatchObject({ phase: 'choose', draft: { agentName: ' 北欧照明 ' } });
  const creating = fourth.quickStart.submit();
  await finish();
  await creating;
  expect(created()).toHaveLength(2);
});

test.each(['failed', 'succeeded'])(
  'restores a draft sent the day before only if its creation failed: %s',
  async (status) => {
    const first = await openScreen();
    first.write();
    void first.quickStart.submit();
    await vi.advanceTimersByTimeAsync(1100);
    close();
    const DAY = 86_400_000;
    const day = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + DAY);
    const data = { status, error_message: '小鱼干不足' };
    service.faults.add({ path: '/outreach/agents/quick-start/:job', body: { data } });
    const { agentName } = (await openScreen()).now().draft;
    day.mockRestore();
    expect(agentName === ' 北欧照明 ').toBe(status === 'failed');
    expect(toastTexts().join().includes('助手没有创建成功：小鱼干不足')).toBe(status === 'failed');
  },
);
