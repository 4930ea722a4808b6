import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { GeneralTimeField, type GeneralTimeFieldProps } from './GeneralTimeField';

const onChange = vi.fn<(time: string) => void>();
beforeEach(() => void onChange.mockClear());
function Live({ value: first = '', ...rest }: Partial<GeneralTimeFieldProps>) {
  const [value, setValue] = useState(first);
  return (
    <GeneralTimeField
      {...rest}
      value={value}
      onChange={(next) => {
        onChange(next);
        setValue(next);
      }}
    />
  );
}
const column = (name: string) => screen.getByRole('listbox', { name });

it('keeps a loosely written time until something is picked, and stays open for the other column', async () => {
  const user = userEvent.setup();
  render(<Live value=" 7:5 " />);
  await user.click(screen.getByRole('button', { name: '7:5' }));
  await user.click(within(column('分钟')).getByRole('option', { name: '30' }));
  await user.click(within(column('小时')).getByRole('option', { name: '21' }));
  expect(onChange.mock.calls).toEqual([['07:30'], ['21:30']]);
});

it('is set by arrows and digits', async () => {
  const user = userEvent.setup();
  render(<Live />);
  await user.tab();
  await user.keyboard('{Enter}');
  expect(document.activeElement).toBe(column('小时'));
  await user.keyboard('18{ArrowRight}{ArrowUp}45{ArrowDown}{Enter}');
  expect(onChange).toHaveBeenLastCalledWith('18:46');
  expect(document.activeElement).toBe(screen.getByRole('button', { name: '18:46' }));
});

it('takes the top row when the user has scrolled, not when the column itself jumps to its place', async () => {
  const user = userEvent.setup();
  render(<Live value="21:00" />);
  await user.click(screen.getByRole('button', { name: '21:00' }));
  onChange.mockClear();
  const hours = column('小时');
  // Six rows are visible, so the last row that can be on top is 18.
  hours.scrollTop = 18 * 40;
  fireEvent(hours, new Event('scrollend'));
  expect(onChange).not.toHaveBeenCalled();
  fireEvent.wheel(hours);
  hours.scrollTop = 9 * 40 + 15;
  fireEvent(hours, new Event('scrollend'));
  expect(onChange.mock.calls).toEqual([['09:00']]);
  // Pressed while the column still rolls.
  fireEvent.wheel(hours);
  hours.scrollTop = 18 * 40;
  await user.click(within(hours).getByRole('option', { name: '22' }));
  fireEvent(hours, new Event('scrollend'));
  expect(onChange).toHaveBeenLastCalledWith('22:00');
});

it('does not open when disabled', async () => {
  render(<Live value="09:00" disabled />);
  await userEvent.click(screen.getByRole('button', { name: '09:00' }));
  expect(screen.queryByRole('listbox')).toBeNull();
});
