import { expect, test, vi } from 'vitest';
import { betweenSessions } from '@/core/session/current-session';
import { Toast } from '@/platform/toast';
import type { QuickStart } from './create-quick-start';
import { testQuickStart } from './testing/test-quick-start';

const {
  service,
  openScreen,
  close,
  stopAll,
  created,
  submitted,
  submittedKeys,
  submitUnanswered,
  respondToGeneration,
  respondWithDraft,
  finish,
  toastTexts,
} = testQuickStart();

/** Lets one window's changes arrive in the other. */
async function sync(): Promise<void> {
  close();
  await vi.advanceTimersByTimeAsync(10);
}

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
  expect(submitted()).toMatchObject([{ target_profile_description: '灯具批发商' }]);
  expect(now()).toMatchObject({
    phase: 'choose',
    hasUnsubmittedDraft: true,
    draft: { targetProfileDescription: '工程商' },
  });
  expect([props.discard.mock.calls, props.onCompleted.mock.calls]).toEqual([[], []]);
  expect(toastTexts().at(-1)).toMatch(/^已创建「北欧照明」.*之后写的内容没有用上/);
  void quickStart.submit();
  await finish();
  expect(submittedKeys().size).toBe(2);
});

test('a restored draft is for the companies for which the user has opened the screen', async () => {
  (await openScreen()).write();
  close();
  expect((await openScreen([5])).now().draft).toMatchObject({
    agentName: ' 北欧照明 ',
    companyBasicIds: [5],
  });
});

test('companies selected after a restart during a creation are for the next assistant', async () => {
  const first = await openScreen();
  first.write();
  void first.quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  close();
  stopAll();
  const { now } = await openScreen([5]);
  await finish();
  expect(created()).toHaveLength(1);
  expect(now()).toMatchObject({ hasUnsubmittedDraft: true, draft: { companyBasicIds: [5] } });
});

test('does not report a draft edited after a restart as created from the earlier request', async () => {
  const first = await openScreen();
  first.write();
  await submitUnanswered(first.quickStart, { isProcessed: true });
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

function enterSecret({ quickStart, now }: Awaited<ReturnType<typeof openScreen>>): void {
  const { scheduleSettings } = now().draft;
  const notification = {
    ...scheduleSettings.notification,
    notify_wecom_webhook_url: 'https://robot.example',
  };
  quickStart.update({ scheduleSettings: { ...scheduleSettings, notification } });
}
async function expectNoSecretOnDevice(): Promise<void> {
  close();
  await vi.advanceTimersByTimeAsync(10);
  expect(Object.values(localStorage).join(' ')).not.toContain('robot.example');
}

test('restores a draft after a restart, without secrets, until the assistant is created', async () => {
  const first = await openScreen();
  first.quickStart.openForm();
  first.write();
  enterSecret(first);
  await expectNoSecretOnDevice();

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
  one.quickStart.openForm();
  one.write();
  one.quickStart.update({ companyBasicIds: [5] });
  await sync();
  other.quickStart.closeForm();
  other.quickStart.update({ signature: 'Ann', companyBasicIds: [] });
  await sync();
  expect(one.now()).toMatchObject({
    isFormOpen: false,
    draft: { targetProfileDescription: '灯具批发商', signature: 'Ann', companyBasicIds: [] },
  });

  const creating = one.quickStart.submit();
  await finish();
  await creating;
  expect(other.now()).toMatchObject({ hasUnsubmittedDraft: false, draft: { targetProfileDescription: '' } });
});

test('the other window of a generated draft also follows what is written without it', async () => {
  const [one, other] = [await openScreen(), await openScreen()];
  respondWithDraft({ source: 'kb', company: { company_name: '蓝灯' } });
  await one.quickStart.generate('kb');
  const changes = [one.quickStart.switchToManual, () => one.quickStart.update({ signature: 'Ann' })];
  for (const change of [() => undefined, ...changes]) {
    change();
    await sync();
  }
  expect(other.now().draft).toMatchObject({ signature: 'Ann' });
});

test.each<[string, (quickStart: QuickStart) => unknown, number[]]>([
  ['deselects it', ({ update }) => update({ companyBasicIds: [] }), []],
  ['submits the draft before', ({ submit }) => submit(), [104]],
])('while a draft is generated for a company, another window %s', async (_, change, companyBasicIds) => {
  const [one, other] = [await openScreen([104]), await openScreen()];
  one.write();
  await sync();
  // This takes longer than the creation.
  for (let poll = 0; poll < 5; poll += 1) respondToGeneration({ status: 'running' });
  respondWithDraft({ source: 'kb' });
  const generating = one.quickStart.generate('kb');
  await vi.advanceTimersByTimeAsync(10);
  void change(other.quickStart);
  await finish();
  await sync();
  await vi.advanceTimersByTimeAsync(2200);
  await generating;
  expect(one.now()).toMatchObject({ phase: 'preview', draft: { companyBasicIds } });
});

test('the other window follows what is written during a creation, for another assistant', async () => {
  const [one, other] = [await openScreen(), await openScreen()];
  one.write();
  const creating = one.quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  one.quickStart.leaveCreation();
  for (const signature of ['Ann', 'Bea']) {
    one.quickStart.update({ signature });
    await sync();
    expect(other.now().draft).toMatchObject({ signature });
  }
  expect(submittedKeys()).not.toContain(other.now().key);
  await finish();
  await creating;
});

test('a draft that "撤销" brings back after another window has submitted its successor is kept', async () => {
  const [one, other] = [await openScreen(), await openScreen()];
  one.write();
  respondWithDraft({ source: 'kb', target_profile_description: '批发商' });
  await one.quickStart.generate('kb');
  const undo = Toast.getState().message?.props?.action?.onPress;
  await sync();
  void other.quickStart.submit();
  await finish();
  undo?.();
  close();
  expect((await openScreen()).now().draft).toMatchObject({ targetProfileDescription: '灯具批发商' });
});

test('after a failed submission, the draft follows another window, where a company was deselected', async () => {
  const [one, other] = [await openScreen(), await openScreen()];
  one.write();
  one.quickStart.update({ companyBasicIds: [104, 106] });
  close();
  await submitUnanswered(one.quickStart, { isProcessed: false });
  expect(one.now().creating.error).toBeTruthy();
  await sync();
  other.quickStart.update({ companyBasicIds: [106] });
  await sync();
  expect(one.now()).toMatchObject({ phase: 'choose', draft: { companyBasicIds: [106] } });
});

test.each([true, false])(
  'offers to bring back what was typed in one window while another generated a draft, which is visible: %s',
  async (isVisible) => {
    const [one, other] = [await openScreen(), await openScreen()];
    respondToGeneration({ status: 'running' });
    void other.quickStart.generate('kb');
    await vi.advanceTimersByTimeAsync(10);
    one.write();
    await sync();
    expect(other.now().phase).toBe('generating');
    respondWithDraft({ source: 'kb', target_profile_description: '批发商' });
    if (!isVisible) vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true);
    await vi.advanceTimersByTimeAsync(1100);
    await sync();
    expect(one.now().draft.targetProfileDescription).toBe('批发商');
    Toast.getState().message?.props?.action?.onPress();
    await sync();
    for (const { now } of [one, other]) expect(now().draft.targetProfileDescription).toBe('灯具批发商');
  },
);

test.each([
  { status: 'succeeded', restarts: true, shown: '工程商' },
  { status: 'failed', restarts: true, shown: '灯具批发商' },
  { status: 'failed', restarts: false, shown: '灯具批发商' },
])('keeps a draft begun in another window during a creation: %o', async ({ status, restarts, shown }) => {
  const [one, other] = [await openScreen(), await openScreen()];
  one.write();
  void one.quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  other.quickStart.update({ targetProfileDescription: '工程商' });
  await sync();
  if (restarts) {
    stopAll();
    await openScreen();
  }
  if (status === 'failed')
    service.faults.add({ path: '/outreach/agents/quick-start/:job', body: { data: { status } } });
  await finish();
  one.quickStart.leaveCreation();
  other.quickStart.update({ signature: 'Ann' });
  await sync();
  close();
  stopAll();
  expect((await openScreen()).now().draft.targetProfileDescription).toBe(shown);
  close();
  expect(Object.values(localStorage).join()).toContain('工程商');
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
  await submitUnanswered(third.quickStart, { isProcessed: true });
  close();
  const fourth = await openScreen();
  expect(fourth.now()).toMatchObject({ phase: 'choose', draft: { agentName: ' 北欧照明 ' } });
  const creating = fourth.quickStart.submit();
  await finish();
  await creating;
  expect(created()).toHaveLength(2);
});

test('follows a creation when the user signs in again who has signed out during it', async () => {
  const { write, quickStart, props } = await openScreen();
  write();
  void quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  await betweenSessions(async () => undefined);
  stopAll();
  service.signIn('complete');
  const next = await openScreen();
  expect(next.now().phase).toBe('submitting');
  await finish();
  expect(next.props.onCompleted).toHaveBeenCalledWith(created()[0]?.id, expect.anything());
  expect(props.onCompleted).not.toHaveBeenCalled();
});

const JOB = '/outreach/agents/quick-start/:job';
const answerWith = (status: string) =>
  service.faults.add({ path: JOB, body: { data: { status, error_message: '小鱼干不足' } } });
function restart() {
  close();
  stopAll();
  return openScreen();
}

test('restores a draft whose creation took too long to follow, and creates only one assistant', async () => {
  const first = await openScreen();
  first.write();
  const heal = answerWith('running');
  void first.quickStart.submit();
  await vi.advanceTimersByTimeAsync(100 * 1100);
  expect(first.now().creating.error).toMatch(/^后台处理耗时较长/);
  heal();
  const { quickStart, now } = await restart();
  expect(now()).toMatchObject({ phase: 'choose', draft: { agentName: ' 北欧照明 ' } });
  const creating = quickStart.submit();
  await finish();
  await creating;
  expect(created()).toHaveLength(1);
});

/** Submits a draft and closes the client during the creation. */
async function submitDayBefore(opened?: Awaited<ReturnType<typeof openScreen>>): Promise<void> {
  const first = opened ?? (await openScreen());
  if (!opened) first.write();
  const day = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 86_400_000);
  void first.quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  day.mockRestore();
  close();
  stopAll();
}

test.each(['failed', 'succeeded'])(
  'restores a draft sent the day before only if its creation failed: %s',
  async (status) => {
    await submitDayBefore();
    answerWith(status);
    const { agentName } = (await openScreen()).now().draft;
    expect(agentName === ' 北欧照明 ').toBe(status === 'failed');
    expect(toastTexts().join().includes('助手没有创建成功：小鱼干不足')).toBe(status === 'failed');
  },
);

test('keeps what was written after the service had accepted a draft, although its assistant exists', async () => {
  const first = await openScreen();
  first.write();
  const heal = answerWith('running');
  void first.quickStart.submit();
  await vi.advanceTimersByTimeAsync(100 * 1100);
  heal();
  first.quickStart.update({ targetProfileDescription: '工程商' });
  await submitDayBefore(first);
  answerWith('succeeded');
  expect((await openScreen()).now().draft.targetProfileDescription).toBe('工程商');
});

test('keeps a draft sent the day before if an earlier version of it was used', async () => {
  const first = await openScreen();
  first.write();
  await submitUnanswered(first.quickStart, { isProcessed: true });
  first.quickStart.update({ targetProfileDescription: '工程商' });
  await submitDayBefore(first);
  service.clock.advance(10_000);
  const { quickStart, now } = await openScreen();
  expect(now().draft.targetProfileDescription).toBe('工程商');
  const creating = quickStart.submit();
  await finish();
  await creating;
  expect(created()).toHaveLength(2);
});

test('keeps a draft sent the day before until the service tells that its creation failed', async () => {
  await submitDayBefore();
  const heal = service.faults.add({ path: JOB, offline: true });
  await openScreen();
  await vi.advanceTimersByTimeAsync(10_000);
  const { now } = await restart();
  expect(now().draft.agentName).not.toBe(' 北欧照明 ');
  heal();
  answerWith('failed');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(now().draft.agentName).toBe(' 北欧照明 ');
});

test('keeps a failed draft while another one, begun meanwhile, is not submitted', async () => {
  await submitDayBefore();
  const heal = service.faults.add({ path: JOB, offline: true });
  const { quickStart, now } = await openScreen();
  quickStart.update({ agentName: '南欧照明', targetProfileDescription: '工程商' });
  heal();
  const endFailure = answerWith('failed');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(now().draft.agentName).toBe('南欧照明');
  expect(toastTexts().at(-1)).toMatch(/^助手没有创建成功：小鱼干不足。/);
  endFailure();
  const creating = quickStart.submit();
  await finish();
  await creating;
  answerWith('failed');
  expect((await restart()).now().draft.agentName).toBe(' 北欧照明 ');
});

test.each(['the creation failed', 'an earlier version was used'])(
  'keeps a submitted draft that a generated one has replaced, because %s',
  async (reason) => {
    const fail = () => (reason === 'the creation failed' ? answerWith('failed') : () => undefined);
    const screen = await openScreen();
    const { quickStart, now, write } = screen;
    write();
    enterSecret(screen);
    await submitUnanswered(quickStart, { isProcessed: reason === 'an earlier version was used' });
    quickStart.update({ signature: 'Ann' });
    const creating = quickStart.submit();
    await vi.advanceTimersByTimeAsync(1100);
    quickStart.leaveCreation();
    respondWithDraft({ agent_name: '南欧照明', target_profile_description: '工程商' });
    await quickStart.generate('kb');
    await expectNoSecretOnDevice();
    const endFailure = fail();
    await finish();
    await creating;
    expect(now().draft.agentName).toBe('南欧照明');
    endFailure();
    const next = quickStart.submit();
    await finish();
    await next;
    fail();
    expect((await restart()).now().draft).toMatchObject({ agentName: ' 北欧照明 ', signature: 'Ann' });
  },
);

test.each([true, false])(
  'restores a draft whose job the service has forgotten unless its assistant exists: %s',
  async (exists) => {
    await submitDayBefore();
    if (exists) service.clock.advance(10_000);
    service.faults.add({ path: JOB, status: 404 });
    const { now } = await openScreen();
    expect(created()).toHaveLength(exists ? 1 : 0);
    expect(now().draft.agentName === ' 北欧照明 ').toBe(!exists);
  },
);
