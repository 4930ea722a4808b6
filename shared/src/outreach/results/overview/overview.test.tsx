import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useEffect } from 'react';
import { expect, it, vi } from 'vitest';
import { ChatContext } from '@/conversation/chat-context';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { members } from '../../../../../service/outreach/pool/members';
import { isOpen } from '../../../../../service/outreach/pool/status';
import { nameMailOf } from '../../workbench/model/step-facts';
import { readAnalyses, formatChatCreatedLabel } from './OutreachProspectAnalysisTab';
import type { OutreachOverviewAction } from './data';
import { groupByDay } from './days';
import { buildFacts } from './facts';
import { loadOverviewDetail } from './load-detail';
import { matchOverviewContactCard } from './match-contact';
import { OutreachOverviewProgressSection } from './OutreachOverviewProgressSection';
import { OutreachProspectOverview } from './OutreachProspectOverview';
import {
  canOpenOverviewEmailRecord,
  resolveOverviewActionEmailAddress,
  resolveOverviewActionEmailBadge,
  resolveOverviewDayEmailSummary,
} from './action-mail';
import { OutreachOverviewTakeoverCard, takeoverLine } from './OutreachOverviewTakeoverCard';

const service = testService({ as: 'complete' });

it.each<[OutreachOverviewAction, string | undefined, boolean]>([
  [{ direction: 'inbound', reply_unread: true }, '已回复 · 未读', true],
  [{ state: 'read', email_status: 'bounced' }, '已退信 · 需换联系人', true],
  [{ email_status: ' FAILED ' }, '发送失败', false],
  [{ state: 'read', open_count: 3 }, '已打开 3 次', true],
  [{ state: 'read', open_count: 1 }, '已打开', true],
  [{ state: 'sent', email_record_id: '7' }, '未打开', true],
  [{ state: 'planned' }, undefined, false],
  [{ state: 'sent', channel: 'linkedin' }, undefined, false],
])('the badge for the mail %o is %s', (row, label, opens) => {
  const action = { channel: 'email', ...row };
  expect(resolveOverviewActionEmailBadge(action)?.label).toBe(label);
  expect(canOpenOverviewEmailRecord(action)).toBe(opens);
});

it('a collapsed day shows the first mail with an address or record; an address shown as name is not repeated', () => {
  const mail = { channel: 'email', state: 'sent' };
  const [bare, known] = [mail, { ...mail, contact_email: 'a@b.c', email_record_id: 4.7 }];
  expect(resolveOverviewDayEmailSummary([bare, known])).toMatchObject({ email: 'a@b.c', recordId: 4 });
  expect(resolveOverviewDayEmailSummary([{ state: 'planned' }])).toBeNull();
  expect(resolveOverviewActionEmailAddress({ contact_email: 'A@b.c', contact_name: 'a@B.c' })).toBeNull();
});

const takeover = (...requirements: string[]) => (
  <OutreachOverviewTakeoverCard card={{ requirements }} onCopyEmail={vi.fn()} />
);
it('shows no requirement of the previous reply, even if that named one twice', () => {
  const { rerender } = render(takeover('样品', '样品', '报价'));
  rerender(takeover('报价', '交期'));
  expect(screen.getByText('需求要点').parentElement?.textContent).toBe('需求要点报价交期');
});

it('groups actions by day in their order and numbers days without a number', () => {
  const days = groupByDay([
    { day_date: '2026-01-01', day_number: 1 },
    { day_date: '2026-01-02', day_title: ' ' },
    {},
    { day_date: '2026-01-02', day_title: '跟进' },
  ]);
  expect(days.map(({ label, title, actions }) => [label, title, actions.length])).toEqual([
    ['第1天', '', 1],
    ['第2天', '跟进', 2],
    ['第3天', '', 1],
  ]);
});

it('finds a contact by id, then by name, then among discarded ones', () => {
  const people = {
    contacts: [
      { contact_id: '1', name: 'Anna' },
      { contact_id: '2', name: 'Jon' },
    ],
    discarded: [{ name: 'Mia', reason: '人事' }],
  };
  const find = (row: OutreachOverviewAction) => matchOverviewContactCard(people, row);
  expect(find({ contact_id: ' 2 ', contact_name: 'Anna' })).toMatchObject({ name: 'Jon', rank: 1 });
  expect(find({ contact_id: '9', contact_name: 'anna' })).toMatchObject({ name: 'Anna', rank: 0 });
  expect(find({ contact_name: 'MIA' })).toMatchObject({ reason: '人事' });
  expect(find({ contact_name: 'Bob' })).toBeNull();
});

it('names who replied to which mail, or when', () => {
  expect(takeoverLine({ received_local_label: '09:30' })).toBe('收到客户回复 · 09:30');
  expect(takeoverLine({ contact_name: 'Anna', contact_title: '采购', sequence_label: '第 2 封' })).toBe(
    'Anna（采购） 回复了第 2 封',
  );
});

it('shows the known facts about a company', () => {
  const overview = { meta: { country_name: '德国', is_night: true, local_time_label: '23:00' } };
  const facts = buildFacts({
    company_basic_id: 1,
    location: 'Köln',
    industry: ' ',
    domain: 'a.de',
    overview,
  });
  expect(facts.map(({ kind, text }) => `${kind} ${text}`)).toEqual([
    'text 德国 · Köln',
    'night 23:00',
    'domain a.de',
  ]);
});

it('formats the time of an analysis, even an invalid one', () => {
  expect(formatChatCreatedLabel(new Date(2026, 2, 4, 5, 6).toISOString())).toBe('创建于 03-04 05:06');
  expect(formatChatCreatedLabel('soon')).toBe('创建于 -');
});

it('lists no analysis of a deleted chat, and none without content', () => {
  const facts = { 规模: '50 人' };
  const chats = [
    { chat_id: 4, additional_info: { facts } },
    { chat: { id: 5 }, additional_info: '???' },
    { chat: { id: 6 }, additional_info: { facts } },
  ];
  expect(readAnalyses(chats)).toMatchObject([{ id: '6' }]);
});

it('a company has not left the pool when its assistant is unknown, wrong or unavailable', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const [ownAgent, otherAgent] = [22, 21];
  const member = service.world.get(members).find(({ agent_id, left }) => agent_id === ownAgent && !left);
  const company = { company_basic_id: member?.company_basic_id ?? 0 };
  for (const agent of [null, otherAgent, ownAgent])
    expect(await loadOverviewDetail(agent, company)).toMatchObject({
      data: { agentId: ownAgent, member: { in_pool: true } },
    });
  service.faults.add({ path: `/agents/${ownAgent}/outreach-pool/members/:id`, status: 503 });
  expect((await loadOverviewDetail(ownAgent, company)).error).toBeTruthy();
  expect((await loadOverviewDetail(null, company)).error).toBeTruthy();
});

it('shows a company without an assistant from its profile', async () => {
  const { data } = await loadOverviewDetail(null, { company_basic_id: 9001, display_name: 'Known' });
  expect(data).toMatchObject({ agentId: null, member: { in_pool: false, reviews: [] } });
});

it('blocks remote images in replies', () => {
  const full_text = '<p>Yes</p><img src="https://buyer.example/seen.gif">';
  render(
    <OutreachOverviewProgressSection
      progress={{ steps: [{ direction: 'inbound', channel: 'email', full_text }] }}
      keyContacts={null}
    />,
  );
  fireEvent.click(screen.getByRole('button', { name: '查看内容' }));
  expect(screen.getByText('为保护隐私，没有加载外部图片')).toBeTruthy();
});

it('only planned and failed mails can be edited', () => {
  const mail = {
    channel: 'email',
    action: 'email.send_mail',
    full_text: 'Hi',
    workflow_id: 'a',
  };
  const steps = ['read', 'cancelled', 'sending', 'failed', 'planned'].map((state) => ({
    state,
    step_key: state,
  }));
  render(
    <OutreachOverviewProgressSection
      progress={{ steps: steps.map((step) => ({ ...mail, ...step, title: step.state })) }}
      keyContacts={null}
      onEdit={() => {}}
    />,
  );
  const rows = screen
    .getAllByRole('button', { name: '编辑' })
    .map((button) => button.closest('li')?.textContent);
  expect(rows).toEqual([expect.stringContaining('failed'), expect.stringContaining('planned')]);
});

it('编辑 starts a request that names the mail, since several people can get one with the same title', async () => {
  const member = service.world
    .get(members)
    .find(({ agent_id, left, plan }) => agent_id === 21 && !left && plan?.steps.every(isOpen))!;
  let chat: ReturnType<typeof ChatContext.useStoreApi> | undefined;
  const Screen = () => {
    const known = ChatContext.useStoreApi();
    useEffect(() => void (chat = known), [known]);
    return <OutreachProspectOverview agentId={21} member={{ company_basic_id: member.company_basic_id }} />;
  };
  render(<Screen />, { wrapper: ClientStores });
  const [edit] = await screen.findAllByRole('button', { name: '编辑' });
  fireEvent.click(edit!);
  const request = () => chat?.getState().peekPendingComposerIntent()?.presetChatInput;
  await waitFor(() => expect(request()).toContain(nameMailOf(member.plan!.steps[0]!)));
});

it('expands requested days once; collapsed ones stay collapsed after a reload', () => {
  const step = { day_date: '2026-01-01', is_past: true, state: 'bounced', title: 'Offer' };
  const draw = () => (
    <OutreachOverviewProgressSection
      progress={{ steps: [step, { day_date: '2026-01-02', is_past: true, title: 'Later' }] }}
      keyContacts={null}
      expandTarget={{ state: 'bounced', nonce: 1 }}
    />
  );
  const { rerender } = render(draw());
  expect(screen.getByText('Offer')).toBeTruthy();
  expect(screen.queryByText('Later')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: /第1天/ }));
  rerender(draw());
  expect(screen.queryByText('Offer')).toBeNull();
});
