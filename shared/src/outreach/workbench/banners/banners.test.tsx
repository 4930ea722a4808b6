import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { EXAMPLE_ASSISTANTS } from '../example-assistants';
import { OutreachPointsHoldBanner } from './OutreachPointsHoldBanner';
import { OutreachWorkbenchAgentHeader } from './OutreachWorkbenchAgentHeader';
import type { OutreachWorkbenchAgentHeaderProps } from './props';

const service = testService({ as: 'complete' });

async function renderHeader(props: Partial<OutreachWorkbenchAgentHeaderProps>) {
  const handlers = {
    onToggleWork: vi.fn(),
    onManualAdd: vi.fn(),
    onReplenish: vi.fn(),
    onOpenConfig: vi.fn(),
    onSelectScope: vi.fn(),
  };
  render(
    <OutreachWorkbenchAgentHeader
      agentId={21}
      name="Luna"
      avatarUrl={null}
      agent={undefined}
      enabled
      pendingApproval={3}
      readOnly={false}
      planning={false}
      workToggleBusy={false}
      narrow={false}
      stickyTop={0}
      mode="all"
      {...handlers}
      {...props}
    />,
    { wrapper: ClientStores },
  );
  await screen.findByText(/工作中|已暂停/);
  if (props.agent) await userEvent.click(await screen.findByRole('button', { name: 'Luna的更多操作' }));
  return [...screen.queryAllByRole('button'), ...screen.queryAllByRole('menuitem')].map(
    (button) => button.ariaLabel ?? button.textContent,
  );
}

it.each([
  [
    'an assistant missing from the list, which cannot be resumed',
    { enabled: false },
    ['手动补池', '只看该助手 →'],
    ['恢复工作'],
  ],
  [
    'a narrow board, which has a menu',
    { agent: EXAMPLE_ASSISTANTS.working, narrow: true },
    ['手动补池', '只看该助手'],
    ['只看该助手 →'],
  ],
  [
    "a colleague's assistant",
    { agent: EXAMPLE_ASSISTANTS.working, narrow: true, readOnly: true },
    ['修改触达配置', '只看该助手'],
    ['手动补池', '一键自动补池', '暂停工作'],
  ],
])('offers the right actions for %s', async (_, props, offered, absent) => {
  const buttons = await renderHeader(props);
  expect(buttons).toEqual(expect.arrayContaining(offered));
  for (const name of absent) expect(buttons).not.toContain(name);
});

it.each([
  [0, 100, ''],
  [0, null, ''],
  [0, 99, '小鱼干仅剩 99，低于 100'],
  [12, 0, '小鱼干不足，12 封开发信'],
])('%s mails held at %s points: %s', (heldSteps, pointsBalance, text) => {
  render(<OutreachPointsHoldBanner heldSteps={heldSteps} pointsBalance={pointsBalance} />, {
    wrapper: ClientStores,
  });
  const banner = screen.queryByText(/小鱼干/);
  expect(banner?.textContent ?? '').toContain(text);
  expect(banner === null).toBe(!text);
});

it.each([
  ['quota', /；联系管理员提升额度后 10 分钟内自动补发/],
  ['admin', /；充值后 10 分钟内自动补发/],
] as const)('does not offer members of an organisation (%s) to buy points', async (name, text) => {
  service.signIn(name);
  render(<OutreachPointsHoldBanner heldSteps={12} pointsBalance={0} />, { wrapper: ClientStores });
  expect(await screen.findByText(text)).toBeTruthy();
  expect(await screen.findByText('查看积分')).toBeTruthy();
});

it('does not warn users with unlimited points', async () => {
  service.signIn('unlimited');
  render(<OutreachPointsHoldBanner heldSteps={0} pointsBalance={20} />, { wrapper: ClientStores });
  await waitFor(() => expect(screen.queryByText(/小鱼干/)).toBeNull());
});
