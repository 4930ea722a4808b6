/*
 * Tests the board through the opened outreach page against the seeded test service. They cover
 * links that change the filter, the notice about waiting companies, scrolling, groups in planning
 * and sending from a paused company. Two tests change the service's data, which has to happen
 * before the page opens and loads it. Expected counts come from the seed and change with it.
 */
import { act, screen, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { press, user } from '@/testing/user';
import { agents } from '../../../../../service/agents/seed';
import { members } from '../../../../../service/outreach/pool/members';
import { companies } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import { openOutreach } from '../shell/testing/open-outreach';

const service = testService({ as: 'complete' });

// Each row has the assistant, the link to press, the notice that contains it and the tab that must
// be selected afterwards.
test.each([
  ['Theo', '只看该助手 →', /^该助手共有 12 家潜客/, '全部（10）'],
  ['Luna', 'Luna（23）→', /^待审批 28 家/, '待审批（23）'],
])('a link to %s shows the companies that it counts', async (_, link, notice, tab) => {
  // Starts from the paused tab, so the link has to change the tab itself for the expected one to
  // be selected.
  openOutreach('/outreach');
  await user.click(await screen.findByRole('tab', { name: /^暂停/ }));
  await press(link, within(await screen.findByText(notice)));
  expect(await screen.findByRole('tab', { name: tab, selected: true })).toBeTruthy();
});

test('hides the notice about waiting companies, which ignores the search, during one', async () => {
  openOutreach('/outreach');
  await screen.findByText(/^待审批 28 家/);
  await user.type(screen.getByPlaceholderText(/^搜索公司/), 'Karpacz');
  // Waits for the search results first; checking right after typing would still find the notice of
  // the unfiltered board.
  await screen.findByRole('tab', { name: '全部（3）' });
  // queryByText returns null for a missing element, where getByText would throw.
  expect(screen.queryByText(/^待审批 28 家/)).toBeNull();
});

test('a link to the companies that replied scrolls to them, and ends an earlier search', async () => {
  // jsdom does not implement scrollIntoView, so the test has to supply one, and the mock records
  // the calls.
  const scroll = vi.fn();
  Element.prototype.scrollIntoView = scroll;
  openOutreach('/outreach');
  await user.type(await screen.findByPlaceholderText(/^搜索公司/), 'Karpacz');
  await screen.findByRole('tab', { name: '全部（3）' });
  await press('展开今日计划');
  await press(/^去看看收到回复/);
  // The article can appear only once the search typed above has ended.
  expect(await screen.findByRole('article', { name: 'Casa Brillante S.L.' })).toBeTruthy();
  expect(scroll).toHaveBeenCalled();
});

test('a board opened by a link does not jump when the window gets narrow', async () => {
  const scroll = vi.fn();
  Element.prototype.scrollIntoView = scroll;
  // The link carries a filter, which makes the board count as linked, but the window is still
  // wide, so loading does not scroll.
  openOutreach('/outreach/detail?agentId=21&tab=prospect_pool&pool_status=pending_approval');
  await screen.findByRole('tab', { name: /^待审批（/ });
  vi.stubGlobal('innerWidth', 700);
  // jsdom sends no resize event when innerWidth changes. act lets React finish the update that the
  // event causes.
  act(() => void window.dispatchEvent(new Event('resize')));
  // This button belongs to the narrow layout, so finding it proves that the switch has happened
  // before the scroll check.
  await screen.findByRole('button', { name: '去处理' });
  expect(scroll).not.toHaveBeenCalled();
});

test('a group whose companies are all still being planned has no button that would not open it', async () => {
  // Removes the plan of each of the assistant's companies and sets their start to now, which makes
  // the whole group count as being planned.
  const { id } = service.world.get(agents).find(({ name }) => name === 'Theo')!;
  for (const member of service.world.get(members).filter(({ agent_id }) => agent_id === id))
    Object.assign(member, { plan: null, started_at: service.world.time() });
  openOutreach('/outreach');
  await user.click(await screen.findByRole('tab', { name: /^全部/ }));
  const group = within(await screen.findByRole('region', { name: 'Theo' }));
  expect(group.getByRole('button', { name: '只看该助手 →' })).toBeTruthy();
  // Matches both labels, so neither an open nor a closed toggle passes.
  expect(group.queryByRole('button', { name: /展开|收起/ })).toBeNull();
});

test('offers to send a mail of a paused company now only if no earlier one to the person waits', async () => {
  // The second step must be waiting for approval, as the loop below needs two rows with an approve
  // button.
  const paused = service.world
    .get(members)
    .find(({ plan }) => plan?.steps[1]?.status === 'AWAITING_APPROVAL')!;
  paused.paused_at = service.world.time();
  const { display_name: name } = service.world.byId(companies, paused.company_basic_id)!;
  openOutreach('/outreach/detail?agentId=21&tab=prospect_pool&pool_status=paused');
  const card = within(await screen.findByRole('article', { name }));
  // entries() yields index and value: row 0 expects 1 mail, row 1 expects 0 because the first mail
  // still waits ahead of it.
  for (const [row, count] of [1, 0].entries()) {
    await user.click(card.getAllByRole('button', { name: '批准' })[row]!);
    const option = await screen.findByRole('checkbox', { name: `批准后立即发送，共 ${count} 封首封邮件` });
    expect(option.hasAttribute('disabled')).toBe(count === 0);
    // Closes the dialog without approving, so the next round finds both rows unchanged.
    await press('取消', within(screen.getByRole('dialog')));
  }
});
