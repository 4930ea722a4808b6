import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ConfirmDialog } from './ConfirmDialog';

it('ignores confirm and cancel while the action is running, and accepts them afterwards', async () => {
  let end!: () => void;
  const onConfirm = vi.fn(() => new Promise<void>((done) => (end = done)));
  const onClose = vi.fn<() => void>();
  render(
    <ConfirmDialog
      title="移除成员"
      confirmText="移除"
      busyText="移除中"
      onConfirm={onConfirm}
      onClose={onClose}
    />,
  );
  fireEvent.click(screen.getByText('移除'));
  fireEvent.click(screen.getByText('移除中'));
  const cancel = screen.getByRole('button', { name: '取消' });
  expect(cancel.ariaDisabled).toBe('true');
  fireEvent.click(cancel);
  expect([onConfirm.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 0]);
  await act(async () => end());
  fireEvent.click(screen.getByText('移除'));
  fireEvent.click(screen.getByText('取消'));
  expect(onConfirm).toHaveBeenCalledTimes(2);
});
