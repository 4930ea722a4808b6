import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useCreditContext } from '@/credit/store';
import { deepPatch } from '@/platform/deep-patch';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { press } from '@/testing/user';
import { testService } from '../../../../service/testing';
import { buildDefaultCreateRequest } from '../model/agent-form';
import type { AgentCreateRequest } from '../model/record';
import { EMPTY_SCHEDULE_FORM } from '../model/schedule';
import { validateAgentForm } from '../model/validation';
import { parkedForms } from '../state/forms';
import { useAgentContext, useAgentStore } from '../store';
import { ChatAgentEditor } from './ChatAgentEditor';
import { CreateAgentView } from './CreateAgentView';
import { ScheduleSettingsForm } from './schedule/ScheduleSettingsForm';
import { AgentContactPolicySection } from './sections/AgentContactPolicySection';
import { AgentIcpSection } from './sections/AgentIcpSection';
import { AgentLeadCountSegment } from './sections/AgentLeadCountSegment';

const service = testService({ as: 'complete' });
beforeEach(() => {
  parkedForms.clear();
  Element.prototype.scrollTo = vi.fn<() => void>();
});
const button = (name: string | RegExp) => screen.getByRole('button', { name });
const field = (name: string | RegExp) => screen.getByRole<HTMLInputElement>('textbox', { name });

test.each([
  ['panel beside a chat', false],
  ['sheet over a chat', true],
])('%s: closing asks about unsaved edits; saving sends them and closes', async (_, isSheet) => {
  const user = userEvent.setup();
  const onClose = vi.fn<() => void>();
  render(<ChatAgentEditor agentId={7} onClose={onClose} isSheet={isSheet} />, { wrapper: ClientStores });
  const name = await screen.findByRole('textbox', { name: /获客任务名称/ });
  await user.type(name, '二');
  await (isSheet ? user.keyboard('{Escape}') : user.click(button('关闭')));
  expect(onClose).not.toHaveBeenCalled();
  await user.click(button('继续编辑'));
  expect(field(/获客任务名称/).value).toBe('欧洲灯具买家二');
  await user.click(button('仅保存'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(service.sent('PUT /agents/7')).toMatchObject([{ name: '欧洲灯具买家二' }]);
});

test('"取消" during the save prevents the run', async () => {
  const runs = vi.fn();
  const onClose = vi.fn<() => void>();
  function Editor() {
    const store = useAgentStore();
    useEffect(() => store.setState({ runAgentHeadless: runs }), [store]);
    return <ChatAgentEditor agentId={7} onClose={onClose} isSheet={false} />;
  }
  render(<Editor />, { wrapper: ClientStores });
  const finishSaving = service.hold('PUT /agents/7');
  await press('立即运行');
  await press('取消');
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  finishSaving();
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('已保存'));
  await pause(50);
  expect(runs).not.toHaveBeenCalled();
});

test('does not reduce the number of companies per run while the membership is unknown', async () => {
  service.hold('GET /users/:id/points');
  render(<ChatAgentEditor agentId={7} onClose={vi.fn()} isSheet={false} />, { wrapper: ClientStores });
  await press('仅保存');
  await waitFor(() => expect(service.sent('PUT /agents/7')).toEqual([{}]));
});

test('a run finds as many companies as the form shows, even if more are stored than the membership allows', async () => {
  const onClose = vi.fn<() => void>();
  const { unmount } = render(<ChatAgentEditor agentId={7} onClose={onClose} isSheet={false} />, {
    wrapper: ClientStores,
  });
  await screen.findByRole('radio', { name: '10条', checked: true });
  expect(screen.getByText('500')).toBeTruthy();
  // It is no edit, so closing does not ask.
  await press('关闭');
  expect(onClose).toHaveBeenCalled();
  unmount();
  render(<ChatAgentEditor agentId={7} onClose={onClose} isSheet={false} />, { wrapper: ClientStores });
  await screen.findByRole('radio', { name: '10条', checked: true });
  await press('立即运行');
  await waitFor(() => expect(service.sent('POST /chats/103/messages')).toHaveLength(1));
  expect(service.sent('PUT /agents/7')).toEqual([{ prompt_slots: { run: { target_lead_count: 10 } } }]);
});

function NewAgent() {
  const open = useAgentContext((state) => state.openNewForm);
  useEffect(() => void open(), [open]);
  return <CreateAgentView />;
}
test('a new agent shows missing fields, is filled from a web site and created', async () => {
  const user = userEvent.setup();
  render(<NewAgent />, { wrapper: ClientStores });
  await screen.findByText('自动填写');
  await user.click(button('新建获客任务'));
  expect(await screen.findByText('请填写获客任务名称')).toBeTruthy();
  expect(screen.getByText('请选择至少一个国家或地区')).toBeTruthy();
  const { mock: scrolls } = vi.mocked(Element.prototype.scrollTo);
  // The user may have scrolled away from the error since.
  const first = scrolls.calls.length;
  await user.click(button('新建获客任务'));
  expect(scrolls.calls).toHaveLength(first + 1);
  await user.type(field(/获客任务名称/), '波兰买家');
  const before = scrolls.calls.length;
  // Leaving a field scrolls to the next invalid section.
  await user.click(document.body);
  await waitFor(() => expect(scrolls.calls).toHaveLength(before + 1));
  await user.type(field('公司名或公司相关的链接'), 'lanche.example');
  // The user has entered nothing that the fill could overwrite, so it does not ask.
  await user.click(button('智能填写'));
  await waitFor(() => expect(screen.queryByText('请选择至少一个国家或地区')).toBeNull());
  await user.click(button('新建获客任务'));
  await waitFor(() => expect(service.sent('POST /agents')).toHaveLength(1));
  expect(service.sent('POST /agents')).toMatchObject([
    {
      name: '波兰买家',
      prompt_slots: { icp: { countries: '德国,法国,波兰' }, run: { target_lead_count: 5 } },
    },
  ]);
});

/** Uses the sections outside the editor, as an audience's drawer does. */
function Sections({ first, readOnly = false }: { first: AgentCreateRequest; readOnly?: boolean }) {
  const [form, setForm] = useState(first);
  const section = {
    form,
    updateForm: (change: Parameters<typeof deepPatch<AgentCreateRequest>>[1]) =>
      setForm((now) => deepPatch(now, change)),
    validation: validateAgentForm(form),
    showErrors: true,
    readOnly,
  };
  return (
    <>
      <AgentIcpSection
        {...section}
        optionalFields
        hiddenFields={{ companyTypes: true }}
        lockedFields={{ countries: true }}
      />
      <AgentContactPolicySection {...section} optionalFields />
      <output>{JSON.stringify(form.prompt_slots)}</output>
    </>
  );
}
test('sections work outside the editor; a disabled feature keeps its values', async () => {
  const user = userEvent.setup();
  const first = deepPatch(buildDefaultCreateRequest(), { prompt_slots: { icp: { countries: '美国' } } });
  const { container } = render(<Sections first={first} />, { wrapper: ClientStores });
  expect(screen.getByText('创建后不能修改')).toBeTruthy();
  expect(screen.queryByText('公司类型')).toBeNull();
  await user.click(screen.getByRole('switch', { name: /是否查找关键联系人/ }));
  expect(screen.queryByText('目标联系方式类型')).toBeNull();
  const slots = JSON.parse(container.querySelector('output')?.textContent ?? '') as unknown;
  expect(slots).toMatchObject({ contact_policy: { enabled: false, accepted_channels: ['email'] } });
});

test('a colleague’s agent is read-only', () => {
  render(<Sections first={buildDefaultCreateRequest()} readOnly />, { wrapper: ClientStores });
  expect(screen.queryAllByRole('textbox')).toEqual([]);
  expect(screen.queryAllByRole('switch')).toEqual([]);
  expect(screen.getByText('已开启')).toBeTruthy();
});

test('edits a given schedule: days, channels and the derived notice setting', async () => {
  const user = userEvent.setup();
  const onForm = vi.fn<(form: typeof EMPTY_SCHEDULE_FORM) => void>();
  function Host() {
    const [form, setForm] = useState({ ...EMPTY_SCHEDULE_FORM, enabled: true });
    onForm(form);
    return <ScheduleSettingsForm showErrors agentId={7} form={form} onChange={setForm} />;
  }
  render(<Host />, { wrapper: ClientStores });
  expect(screen.getByText('请至少配置一种推送方式')).toBeTruthy();
  await user.click(screen.getByRole('radio', { name: '工作日' }));
  await user.click(button('周六'));
  await user.click(button('邮件推送'));
  const mail = screen.getByRole('region', { name: '邮件推送' });
  await user.type(within(mail).getByRole('textbox'), 'a@x.cn,b@x.cn{Enter}');
  await user.click(button('企微机器人推送'));
  await user.click(button('删除企业微信'));
  expect(onForm).toHaveBeenLastCalledWith({
    ...EMPTY_SCHEDULE_FORM,
    enabled: true,
    schedule_cron: '0 9 * * 1,2,3,4,5,6',
    notify_on_complete: true,
    notification: expect.objectContaining({ notify_email: expect.stringMatching(/a@x\.cn,b@x\.cn$/) }),
  });
});

function WithColleaguesAgents() {
  const [form, setForm] = useState(EMPTY_SCHEDULE_FORM);
  const isTierKnown = useCreditContext((state) => state.creditLoaded);
  const store = useAgentStore();
  useEffect(() => {
    const colleagues = [91, 92].map((id) => ({ id, name: '', user_id: 'u-quota', schedule_enabled: true }));
    store.setState({ agents: colleagues });
  }, [store]);
  return isTierKnown ? <ScheduleSettingsForm agentId={7} form={form} onChange={setForm} /> : null;
}
test('a monthly schedule of another client is shown and kept', async () => {
  const onChange = vi.fn<(form: typeof EMPTY_SCHEDULE_FORM) => void>();
  const form = { ...EMPTY_SCHEDULE_FORM, enabled: true, schedule_cron: '0 9 15 * *' };
  render(<ScheduleSettingsForm agentId={7} form={form} onChange={onChange} />, { wrapper: ClientStores });
  await userEvent.click(screen.getByRole('radio', { name: '每月15日', checked: true }));
  expect(onChange).toHaveBeenCalledWith(form);
});

test('does not count colleagues’ schedules against the user’s limit', async () => {
  const user = userEvent.setup();
  render(<WithColleaguesAgents />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('switch', { name: '自动运行' }));
  expect(screen.getByText('自动运行已启用')).toBeTruthy();
});

function LimitedChoices() {
  const [form, setForm] = useState(EMPTY_SCHEDULE_FORM);
  const [count, setCount] = useState(5);
  return (
    <>
      <AgentLeadCountSegment value={count} onChange={setCount} />
      <ScheduleSettingsForm agentId={7} form={form} onChange={setForm} />
    </>
  );
}
test('does not refuse choices while the membership is unknown', async () => {
  const user = userEvent.setup();
  service.faults.add({ path: '/users/:id/points', status: 500 });
  render(<LimitedChoices />, { wrapper: ClientStores });
  await user.click(screen.getByRole('radio', { name: '10条' }));
  expect(screen.getByRole('radio', { name: '10条', checked: true })).toBeTruthy();
  await user.click(screen.getByRole('switch', { name: '自动运行' }));
  expect(screen.getByText('自动运行已启用')).toBeTruthy();
});
