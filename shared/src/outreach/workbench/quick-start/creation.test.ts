import { expect, it, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { startRouter } from '@/testing/start-router';
import type { Fault } from '../../../../../service/core/faults';
import { pickSignatureImage } from '../../pick-agent-image';
import { testQuickStart, userData } from './testing/test-quick-start';

const {
  service,
  open,
  created,
  submitted,
  submittedKeys,
  failSubmissions,
  submitUnanswered,
  respondWithDraft,
  finish,
  toastTexts,
} = testQuickStart();

it('does not create an assistant during the upload of its signature picture', async () => {
  const { quickStart, write } = open();
  write();
  const uploading = pickSignatureImage('u-complete', new File(['x'], 'logo.png', { type: 'image/png' }));
  await quickStart.submit();
  expect(toastTexts()).toEqual(['签名图片上传中，请稍候']);
  await vi.runAllTimersAsync();
  await uploading;
  await vi.runAllTimersAsync();
  void quickStart.submit();
  await vi.waitFor(() => expect(submitted()).toHaveLength(1));
});

it('shows a capacity above the limit instead of reducing it', async () => {
  const { quickStart, now, write, props } = open();
  write();
  quickStart.setCapacity(31);
  await quickStart.submit();
  expect(toastTexts()).toEqual([expect.stringContaining('上限 30 家')]);
  expect(now()).toMatchObject({ phase: 'choose', isMoreOpen: true, hasTriedToSubmit: true });
  expect(props.showField.mock.calls).toEqual([['schedule.pool_capacity']]);
});

test.each<Partial<Fault>>([{ offline: true }, { status: 503 }, { status: 504, notJson: true }])(
  'creates the assistant after a short outage: %j',
  async (fault) => {
    const { quickStart, now, write } = open();
    write();
    const heal = failSubmissions(fault);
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
  const { quickStart, now, write, props } = open();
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
  expect(props.discard).toHaveBeenCalledOnce();
  expect(props.onCompleted.mock.calls).toMatchObject([[created()[0]?.id, { status: 'succeeded' }]]);
});

it.each([
  { hasLeft: true, failures: 1, submissions: 1 },
  { hasLeft: false, failures: 1, submissions: 2 },
  { hasLeft: false, failures: 2, submissions: 2 },
])(
  'sends a repeated submission once after the first one failed, unless the user has left it: %o',
  async ({ hasLeft, failures, submissions }) => {
    const { quickStart, now, write } = open();
    write();
    const first = quickStart.submit();
    await vi.advanceTimersByTimeAsync(1100);
    quickStart.leaveCreation();
    await quickStart.submit();
    if (hasLeft) {
      quickStart.leaveCreation();
      quickStart.update({ targetProfileDescription: '工' });
    }
    // The user opens the screen for another company. It is for the next assistant.
    quickStart.openFor([104]);
    service.faults.add({
      path: '/outreach/agents/quick-start/:job',
      body: { data: { status: 'failed' } },
      times: failures,
    });
    await finish();
    await finish();
    await first;
    expect(submitted()).toHaveLength(submissions);
    expect(submitted().at(-1)).toMatchObject({ company_basic_ids: [] });
    expect(now().creating.error === null).toBe(submissions > failures);
    // The form does not show the error.
    expect(toastTexts().at(-1)?.startsWith('助手没有创建成功')).toBe(hasLeft);
  },
);

test('a capacity reduced to a new limit during the creation does not count as an edit', async () => {
  const { quickStart, now, write, props } = open();
  write();
  const creating = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.updateProps({ userData: { ...userData, tier: { limit: 5, label: '' } } });
  quickStart.applyLoadedData();
  expect(now().draft.poolCapacity).toBe(5);
  await finish();
  await creating;
  expect(props.onCompleted).toHaveBeenCalledOnce();
});

test('does not show the next user an assistant whose creation the former one has started', async () => {
  const { quickStart, now, write, props } = open();
  write();
  const creating = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.updateProps({ isSignedOut: () => true });
  await finish();
  await creating;
  expect(toastTexts()).toEqual([]);
  expect(props.onCompleted).not.toHaveBeenCalled();
  // It is followed again when he signs in.
  expect(now().job).not.toBeNull();
});

test('the notice about an unused draft opens the new assistant also from another page', async () => {
  const { quickStart, write, props } = open();
  write();
  const creating = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.leaveCreation();
  quickStart.update({ targetProfileDescription: '工程商' });
  startRouter('/chat');
  await finish();
  await creating;
  // The page opens an assistant only if the user is still there.
  props.onCompleted.mockImplementation(() => expect(navigation.getCurrentRoute()).toBe('/outreach'));
  Toast.getState().message?.props?.action?.onPress();
  expect(props.onCompleted).toHaveBeenCalledOnce();
});

test('shows a newer draft again if the user submits it at the end of the current creation', async () => {
  const { quickStart, now, write, props } = open();
  write();
  const creating = quickStart.submit();
  await vi.advanceTimersByTimeAsync(1100);
  quickStart.leaveCreation();
  quickStart.update({ targetProfileDescription: '工程商' });
  props.refreshAgents.mockImplementationOnce(async () => {
    await quickStart.submit();
    return created();
  });
  await finish();
  await creating;
  expect(submitted()).toHaveLength(1);
  expect(now()).toMatchObject({ phase: 'choose', draft: { targetProfileDescription: '工程商' } });
});

test('does not report an edited draft as created if it was resubmitted after a timeout', async () => {
  const { quickStart, now, write } = open();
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
  expect(now()).toMatchObject({ phase: 'choose', draft: { targetProfileDescription: '工程商' } });
});

const TELLS_UNUSED = /之后写的内容没有用上/;
const TELLS_DOUBT = /可能没有用上最后写的内容/;
test.each([
  { change: { targetProfileDescription: '工程商' }, isProcessed: true, notice: TELLS_UNUSED },
  { change: { targetProfileDescription: '工程商' }, isProcessed: false },
  { change: { companyBasicIds: [104] }, isProcessed: true, notice: TELLS_UNUSED },
  { change: { companyBasicIds: [104] }, isProcessed: false },
  { change: { workdays: [6] }, isProcessed: true, notice: TELLS_UNUSED },
  // The assistant does not show them.
  { change: { excludeRules: '同行' }, isProcessed: true, notice: TELLS_DOUBT },
  { change: { excludeRules: '同行' }, isProcessed: false, notice: TELLS_DOUBT },
])(
  'after an unanswered request, discards an edited draft only if it was surely used: $change, processed: $isProcessed',
  async ({ change, isProcessed, notice }) => {
    const { quickStart, now, write } = open();
    write();
    quickStart.update({ companyBasicIds: [104, 106] });
    await submitUnanswered(quickStart, { isProcessed });
    expect(now().creating.error).toBeTruthy();
    quickStart.update(change);
    const second = quickStart.submit();
    await finish();
    await second;
    expect(created()).toHaveLength(1);
    expect(toastTexts().at(-1)).toMatch(notice ?? /开始发信$/);
    expect(now()).toMatchObject({ hasUnsubmittedDraft: notice !== undefined, draft: change });
  },
);

test('after a refused request, the next draft is known to be used', async () => {
  const { quickStart, now, write } = open();
  write();
  const heal = failSubmissions({ status: 400 });
  await quickStart.submit();
  heal();
  quickStart.update({ excludeRules: '同行' });
  const second = quickStart.submit();
  await finish();
  await second;
  expect(toastTexts().at(-1)).toMatch(/开始发信$/);
  expect(now().hasUnsubmittedDraft).toBe(false);
});

test('keeps the newest draft if the assistant was created from the second of three', async () => {
  const { quickStart, now, write } = open();
  write();
  await submitUnanswered(quickStart, { isProcessed: false });
  quickStart.update({ targetProfileDescription: '工程商' });
  await submitUnanswered(quickStart, { isProcessed: true });
  quickStart.update({ targetProfileDescription: '零售商' });
  const last = quickStart.submit();
  await finish();
  await last;
  expect(created()).toMatchObject([{ prompt_slots: { prospect: { target_profile_description: '工程商' } } }]);
  expect(toastTexts().at(-1)).toMatch(/之后写的内容没有用上/);
  expect(now()).toMatchObject({ hasUnsubmittedDraft: true, draft: { targetProfileDescription: '零售商' } });
});

test('a draft generated after a lost response does not create a second assistant', async () => {
  const { quickStart, write } = open();
  write();
  await submitUnanswered(quickStart, { isProcessed: true });
  respondWithDraft({ agent_name: '北欧照明', target_profile_description: '批发商' });
  await quickStart.generate('kb');
  const second = quickStart.submit();
  await finish();
  await second;
  expect(created()).toHaveLength(1);
  expect(toastTexts().at(-1)).toMatch(/之后写的内容没有用上/);
});

test('reports a failure on other pages, retries with the same key, and saves the notification settings', async () => {
  const { quickStart, now, write, props } = open();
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
  expect(submittedKeys().size).toBe(1);
  const [agent] = created();
  expect(service.sent(`PUT /agents/${agent?.id}/schedule`)).toMatchObject([{ notification, enabled: true }]);
  // Called again because the first reload failed.
  expect(props.refreshAgents).toHaveBeenCalledTimes(2);
  expect(toastTexts().at(-1)).toBe('已创建「北欧照明」，绑定发信邮箱后即可开始发信');
});

test('warns if the notification settings could not be saved', async () => {
  const { quickStart, now, write } = open();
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
