import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { TIME_TO_NOTICE_MS } from '@/platform/pause';
import { BillingConfirmModal } from './BillingConfirmModal';

const user = userEvent.setup();
const onCancel = vi.fn<() => void>();
const draw = (props: { submitting?: boolean; queueUsed?: number }) => (
  <BillingConfirmModal
    visible
    title="确认消耗"
    companyNames={['A', 'B', 'C', 'D', 'E', 'F']}
    queueLimit={20}
    submitting={false}
    onCancel={onCancel}
    onConfirm={() => undefined}
    {...props}
  />
);

const dismiss = async () => {
  await user.keyboard('{Escape}');
  await user.click(screen.getByTestId('modal-backdrop'));
  const close = screen.queryByRole('button', { name: '关闭弹窗' });
  if (close) await user.click(close);
  await user.click(screen.getByRole('button', { name: '取消' }));
};
const confirm = () => screen.getByRole<HTMLButtonElement>('button', { name: '确认并开始' });

it('can be dismissed in every way, but not while submitting', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const { rerender } = render(draw({}));
  await user.click(screen.getByTestId('modal-backdrop'));
  expect(onCancel).not.toHaveBeenCalled();
  vi.advanceTimersByTime(TIME_TO_NOTICE_MS);
  await dismiss();
  expect(onCancel).toHaveBeenCalledTimes(4);
  rerender(draw({ submitting: true }));
  await dismiss();
  expect(onCancel).toHaveBeenCalledTimes(4);
});

it('disables the confirmation if the queue has no capacity', () => {
  const { rerender } = render(draw({ queueUsed: 14 }));
  expect(screen.getByText('A、B、C、D、E 等 6 家')).toBeDefined();
  expect(screen.getByText('提交后队列 20/20 家')).toBeDefined();
  expect(confirm().disabled).toBe(false);
  rerender(draw({ queueUsed: 15 }));
  expect(screen.getByText('队列容量不足：上限 20 家，提交后需 21 家')).toBeDefined();
  expect(confirm().disabled).toBe(true);
});
