import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { testService } from '../../../../../service/testing';
import { getOutreachWorkbenchTodayPlan } from '../../calls/workbench';
import type { OutreachPlanSection, OutreachTodayPlanData } from '../../model/daily-digest';
import { EXAMPLE_ASSISTANTS } from '../example-assistants';
import { EXAMPLE_SECTIONS, exampleDigest, NOTHING_DONE } from './example-digest';
import { OutreachDailySummaryCard } from './OutreachDailySummaryCard';
import type { OutreachDailySummaryCardProps } from './props';

const service = testService({ as: 'complete' });
const nothing = () => undefined;
const PROPS: OutreachDailySummaryCardProps = {
  summary: exampleDigest(Object.values(EXAMPLE_SECTIONS)),
  agent: EXAMPLE_ASSISTANTS.working,
  canEditAgent: true,
  collapsible: false,
  collapsed: false,
  compactEmptySummary: false,
  onToggleAgent: () => Promise.resolve(true),
  onFilterByAdvice: nothing,
  onOpenEmailRecords: nothing,
  onToggleCollapsed: nothing,
};
const show = (props: Partial<OutreachDailySummaryCardProps>) =>
  render(<OutreachDailySummaryCard {...PROPS} {...props} />);

/** The section about customer replies ("handoff") has no unread mark. */
const isLabelledUnread = ({ key, unread, count }: OutreachPlanSection) =>
  key !== 'handoff' && unread && count > 0;

it("opens a section's companies and marks it as read, once", async () => {
  const plan = (await getOutreachWorkbenchTodayPlan()).data as OutreachTodayPlanData;
  const latest = plan.agents
    ?.map((agent) => agent.latest)
    .find((one) => one?.today_plan.sections.some(isLabelledUnread));
  const section = latest?.today_plan.sections.find(isLabelledUnread);
  if (!latest?.agent_id || !section) throw new Error('the service has no unread section');
  const onFilterByAdvice = vi.fn();
  const agent = { ...EXAMPLE_ASSISTANTS.working, id: latest.agent_id };
  const { rerender } = show({ summary: latest, agent, onFilterByAdvice });

  const user = userEvent.setup();
  await user.dblClick(screen.getByRole('button', { name: `${section.title}，未读` }));
  expect(onFilterByAdvice).toHaveBeenCalledWith(section.key);
  await user.click(await screen.findByRole('button', { name: section.title }));
  expect(service.sent(`POST /agents/${latest.agent_id}/outreach-digest/today-plan/read`)).toHaveLength(1);

  // The same section has new content the next day.
  const news = { ...section, content_hash: 'another' };
  const summary = { ...latest, today_plan: { ...latest.today_plan, sections: [news] } };
  rerender(<OutreachDailySummaryCard {...PROPS} summary={summary} agent={agent} />);
  screen.getByRole('button', { name: `${section.title}，未读` });
});

it('shows no plan while the assistant is paused, and suggests resuming it only if the user may', () => {
  const { container, rerender } = show({ agent: EXAMPLE_ASSISTANTS.paused });
  expect(screen.queryByText('新加入触达池')).toBeNull();
  expect(container.textContent).toContain('点击恢复工作');
  rerender(<OutreachDailySummaryCard {...PROPS} agent={EXAMPLE_ASSISTANTS.paused} canEditAgent={false} />);
  expect(container.textContent).not.toContain('恢复工作');
});

it('asks before resuming, and keeps the dialog open until that succeeds', async () => {
  const results = [false, true];
  const onToggleAgent = vi.fn(() => Promise.resolve(results.shift() ?? false));
  show({ agent: EXAMPLE_ASSISTANTS.paused, onToggleAgent });
  const user = userEvent.setup();
  await user.click(screen.getByRole('button', { name: '恢复工作' }));
  expect(onToggleAgent).not.toHaveBeenCalled();
  await user.click(screen.getByRole('button', { name: '确认恢复' }));
  await user.click(await screen.findByRole('button', { name: '确认恢复' }));
  const call = [EXAMPLE_ASSISTANTS.paused.id, true];
  expect(onToggleAgent.mock.calls).toEqual([call, call]);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

it('opens the mail records for the same dates as the metrics', async () => {
  const onOpenEmailRecords = vi.fn();
  const agent = { ...EXAMPLE_ASSISTANTS.working, prompt_slots: { schedule: { workdays: [1, 2, 3, 4, 5] } } };
  show({ agent, onOpenEmailRecords });
  expect(screen.getByText(/近几日进展/).textContent).toContain('（3-7～3-9）');
  await userEvent.click(screen.getByRole('button', { name: '发开发信，去看看发信记录' }));
  expect(onOpenEmailRecords.mock.calls).toEqual([[{ start: '2025-03-07', end: '2025-03-09' }]]);
});

it.each([
  ['collapsed', { collapsible: true, collapsed: true }, '今日计划（3-10） · 建议人工接管 2 · 新加入触达池 5'],
  [
    'in one line',
    { compactEmptySummary: true, summary: exampleDigest([], NOTHING_DONE), agent: EXAMPLE_ASSISTANTS.paused },
    '小助手已暂停，恢复工作后开始规划今日计划',
  ],
])('renders %s', (_, props, text) => {
  const { container } = show(props);
  expect(container.textContent).toContain(text);
});
