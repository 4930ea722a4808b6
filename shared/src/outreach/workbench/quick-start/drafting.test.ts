import { expect, it, test } from 'vitest';
import { Toast } from '@/platform/toast';
import { applyGeneratedDraft, buildInitialDraft, clampQuickStartPoolCapacity } from './draft';
import { startOptions } from './options';
import { findDraftProblem } from './request';
import { testQuickStart, userData } from './testing/test-quick-start';

const { open, submitted, respondToGeneration, respondWithDraft, finish, toastTexts } = testQuickStart();

it.each([
  ['rounds', 120.4, null, 120],
  ['applies the limit', 80, 30, 30],
  ['replaces an invalid value by the default', '30', null, 50],
  ['applies the limit to the default', 0, 20, 20],
])('pool capacity: %s (%j, limit %s: %s)', (_rule, value, limit, expected) => {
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
  respondWithDraft({ source: 'kb', agent_name: 'Kai', email_steps: null, workdays: null });
  const { quickStart, now } = open();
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
  const { quickStart, now, write, props } = open();
  write();
  respondToGeneration({ status: 'failed', error: '档案太短' });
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

  respondWithDraft({
    source: 'kb',
    agent_name: '北欧照明',
    target_profile_description: '批发商',
    execution_mode: 'full_auto',
  });
  quickStart.update({ companyBasicIds: [104] });
  await quickStart.generate('kb');
  expect(now().phase).toBe('preview');
  await quickStart.submit();
  expect(now()).toMatchObject({ phase: 'preview', fullAutoConsent: 'asking' });
  expect(submitted()).toEqual([]);
  quickStart.confirmAuto(true);
  await finish();
  expect(props.onCompleted).toHaveBeenCalledOnce();
  // The draft does not name any companies.
  expect(submitted()).toMatchObject([{ execution_mode: 'full_auto', company_basic_ids: [104] }]);
});

test('keeps the selected customers for a draft without any, and in the manual form', async () => {
  const { quickStart, now } = open();
  quickStart.update({ companyBasicIds: [5001], seaGroupIds: [2] });
  respondWithDraft({ agent_name: '北欧照明', sea_group_ids: null, company_basic_ids: [] });
  await quickStart.generate('prospects');
  const chosen = { companyBasicIds: [5001], seaGroupIds: [2] };
  expect(now().draft).toMatchObject({ ...chosen, source: 'prospects' });
  quickStart.switchToManual();
  expect(now().draft).toMatchObject({ ...chosen, source: 'manual' });
});

test('customers selected while a draft is generated join the one that it is for', async () => {
  const { quickStart, now } = open();
  quickStart.openFor([104]);
  respondWithDraft({ source: 'prospects' });
  const generating = quickStart.generate('prospects');
  for (const id of [106, 107]) quickStart.openFor([id]);
  await generating;
  expect(now().draft.companyBasicIds).toEqual([104, 106, 107]);
});

test('undoes the replacement of user input by a generated draft', async () => {
  const { quickStart, now, write } = open();
  write();
  respondWithDraft({ source: 'kb', target_profile_description: '批发商' });
  await quickStart.generate('kb');
  expect(now().draft.targetProfileDescription).toBe('批发商');
  Toast.getState().message?.props?.action?.onPress();
  expect(now()).toMatchObject({ phase: 'choose', isFormOpen: true });
  expect(now().draft.targetProfileDescription).toBe('灯具批发商');
});

test('"撤销" brings back the text, but no customers that were deselected since', async () => {
  const { quickStart, now, write } = open();
  write();
  quickStart.update({ companyBasicIds: [5001, 5002] });
  respondWithDraft({ source: 'kb', target_profile_description: '批发商' });
  await quickStart.generate('kb');
  quickStart.update({ companyBasicIds: [5002] });
  Toast.getState().message?.props?.action?.onPress();
  expect(now().draft).toMatchObject({ targetProfileDescription: '灯具批发商', companyBasicIds: [5002] });
});

it('asks before enabling automatic sending also for a generated draft that "撤销" brings back', async () => {
  const { quickStart, now, write } = open();
  write();
  respondWithDraft({ source: 'kb', target_profile_description: '批发商', execution_mode: 'full_auto' });
  await quickStart.generate('kb');
  Toast.getState().message?.props?.action?.onPress();
  quickStart.update({ executionMode: 'semi_auto' });
  Toast.getState().message?.props?.action?.onPress();
  expect(now().draft.executionMode).toBe('full_auto');
  void quickStart.submit();
  expect(now().fullAutoConsent).toBe('asking');
});

test('selects a first mailbox connected during the setup, unless the user deselects it', () => {
  const { quickStart, now, write } = open();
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

test('replaces a disconnected mailbox unless the user has selected it', async () => {
  const { quickStart, now } = open();
  const load = (statuses: Record<number, string>) => {
    const mailboxes = Object.entries(statuses).map(([id, status]) => ({ id: Number(id), status }));
    quickStart.updateProps({ userData: { ...userData, mailboxes } });
    quickStart.applyLoadedData();
    return now().draft.emailAccountId;
  };
  expect(load({ 5: 'OK', 6: 'OK' })).toBe(5);
  expect(load({ 5: 'DISCONNECTED', 6: 'OK' })).toBe(6);
  quickStart.chooseMailbox(6);
  const lost = { 5: 'OK', 6: 'DISCONNECTED' };
  expect(load(lost)).toBeNull();
  respondWithDraft({ source: 'kb' });
  await quickStart.generate('kb');
  expect(now().draft.emailAccountId).toBeNull();
  quickStart.switchToManual();
  expect(load(lost)).toBeNull();
  expect(load({ 5: 'OK', 6: 'OK' })).toBe(6);
});

test('undoes "恢复默认值" without losing later edits', () => {
  const { quickStart, now } = open();
  const emailSteps = now().draft.emailSteps.slice(1);
  quickStart.update({ emailSteps, workdays: [6] });
  quickStart.restoreDefaults();
  expect(now().draft.emailSteps).toHaveLength(emailSteps.length + 1);
  quickStart.update({ agentName: '北欧照明' });
  Toast.getState().message?.props?.action?.onPress();
  expect(now().draft).toMatchObject({ agentName: '北欧照明', emailSteps, workdays: [6] });
});
