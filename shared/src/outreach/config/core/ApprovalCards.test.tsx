import { render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { press, user } from '@/testing/user';
import { ApprovalCards } from './ApprovalCards';

test('mails are sent without approval only after a confirmation', async () => {
  const onChange = vi.fn<(mode: string) => void>();
  render(<ApprovalCards mode="semi_auto" readOnly={false} onChange={onChange} />);
  await user.click(screen.getByRole('radio', { name: /^全自动执行/ }));
  await press('保持半自动');
  expect(onChange).not.toHaveBeenCalled();
  await user.click(screen.getByRole('radio', { name: /^全自动执行/ }));
  await press('确认开启全自动');
  expect(onChange).toHaveBeenCalledExactlyOnceWith('full_auto');
});
