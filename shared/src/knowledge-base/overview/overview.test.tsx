import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { KbOverviewPage } from './KbOverviewPage';
import type { KbOverviewPageProps } from './props';

const props: KbOverviewPageProps = {
  overview: {},
  host: null,
  displayName: '澜灯',
  readyDeliverables: 0,
  running: false,
  task: null,
  busy: false,
  writesDisabled: false,
  onNavigate: vi.fn(),
  onOpenPage: vi.fn(),
  onOpenDeliverable: vi.fn(),
  onSupplement: vi.fn(),
  onOpenProgress: vi.fn(),
  onRefresh: vi.fn(),
  onRenameDisplayName: async () => ({ ok: false, error: '名称已被使用' }),
};

test('keeps an edited name and its error during a build, and the name after leaving', async () => {
  const { rerender, unmount } = render(<KbOverviewPage {...props} />, { wrapper: ClientStores });
  await userEvent.click(screen.getByRole('button', { name: '修改企业名称' }));
  await userEvent.type(screen.getByRole('textbox', { name: '企业名称' }), '照明{Enter}');
  await screen.findByText('名称已被使用');

  rerender(<KbOverviewPage {...props} running />);
  expect(screen.queryByRole('textbox')).toBeNull();
  rerender(<KbOverviewPage {...props} />);
  expect(screen.getByRole('textbox', { name: '企业名称' })).toHaveProperty('value', '澜灯照明');
  screen.getByText('名称已被使用');

  unmount();
  const again = render(<KbOverviewPage {...props} writesDisabled />, { wrapper: ClientStores });
  expect(screen.queryByRole('textbox')).toBeNull();
  again.rerender(<KbOverviewPage {...props} />);
  expect(screen.getByRole('textbox', { name: '企业名称' })).toHaveProperty('value', '澜灯照明');
  await userEvent.click(screen.getByRole('button', { name: '取消' }));
  expect(screen.queryByRole('textbox')).toBeNull();
});

test('an open name field takes a new name from elsewhere unless it was edited', async () => {
  const { rerender } = render(<KbOverviewPage {...props} />, { wrapper: ClientStores });
  await userEvent.click(screen.getByRole('button', { name: '修改企业名称' }));
  const field = screen.getByRole('textbox', { name: '企业名称' });
  rerender(<KbOverviewPage {...props} displayName="蓝灯" />);
  expect(field).toHaveProperty('value', '蓝灯');
  await userEvent.type(field, '照明');
  rerender(<KbOverviewPage {...props} displayName="兰灯" />);
  expect(field).toHaveProperty('value', '蓝灯照明');
});
