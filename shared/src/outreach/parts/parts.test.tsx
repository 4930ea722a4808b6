import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { formatAgentChipsExpandLabel, resolveAgentChipsOverflow } from './chips-overflow';
import { EmailRecordsPeriodPicker } from './EmailRecordsPeriodPicker';

it('counts the chips below the first row', () => {
  const firstRow = [
    { y: 0, height: 28 },
    { y: 0.4, height: 28 },
  ];
  const chips = [...firstRow, { y: 36, height: 40 }, { y: 36, height: 28 }];
  expect(resolveAgentChipsOverflow(chips)).toEqual({ collapsedHeight: 28, hiddenCount: 2 });
  expect(resolveAgentChipsOverflow([])).toEqual({ collapsedHeight: 0, hiddenCount: 0 });
  expect([4, 0].map(formatAgentChipsExpandLabel)).toEqual(['展开 +4', '展开']);
});

const trigger = () => screen.getByRole('button', { name: '选择发信记录周期' });
it('reports a custom period only once it has a start and an end', async () => {
  const user = userEvent.setup();
  const onChange = vi.fn();
  const picker = (start: string) => (
    <EmailRecordsPeriodPicker
      value={{ period: start ? 'custom' : 'all', start, end: start && '2026-03-09' }}
      label="周期"
      onChange={onChange}
    />
  );
  const { rerender } = render(picker(''));
  await user.click(trigger());
  await user.click(screen.getByRole('radio', { name: '自定义时间段' }));
  expect(screen.getByRole<HTMLButtonElement>('button', { name: '确定' }).disabled).toBe(true);
  const closePicker = () => user.click(trigger());
  await closePicker();
  expect(onChange).not.toHaveBeenCalled();

  rerender(picker('2026-03-02'));
  await user.click(trigger());
  await user.click(await screen.findByRole('button', { name: '确定' }));
  expect(onChange).toHaveBeenCalledWith({ period: 'custom', start: '2026-03-02', end: '2026-03-09' });
});
