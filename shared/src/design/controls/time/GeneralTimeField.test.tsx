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

it('shows an unformatted time as it is until a value is picked, and stays open for the second column', async () => {
  const user = userEvent.setup();
  render(<Live value=" 7:5 " />);
  await user.click(screen.getByRole('button', { name: '7:5' }));
  await user.click(within(column('分钟')).getByRole('option', { name: '30' }));
  await user.click(within(column('小时')).getByRole('option', { name: '21' }));
  expect(onChange.mock.calls).toEqual([['07:30'], ['21:30']]);
});

it('can be set with arrow keys and digits', async () => {
  const user = userEvent.setup();
  render(<Live />);
  await user.tab();
  await user.keyboard('{Enter}');
  expect(document.activeElement).toBe(column('小时'));
  await user.keyboard('18{ArrowRight}{ArrowUp}45{ArrowDown}{Enter}');
  expect(onChange).toHaveBeenLastCalledWith('18:46');
  expect(document.activeElement).toBe(screen.getByRole('button', { name: '18:46' }));
});

it('selects the top row after the user scrolled, but not after scrolling by code', async () => {
  const user = userEvent.setup();
  render(<Live value="21:00" />);
  await user.click(screen.getByRole('button', { name: '21:00' }));
  onChange.mockClear();
  const hours = column('小时');
  // Six rows are visible, so 18 is the last possible top row.
  hours.scrollTop = 18 * 40;
  fireEvent(hours, new Event('scrollend'));
  expect(onChange).not.toHaveBeenCalled();
  fireEvent.wheel(hours);
  hours.scrollTop = 9 * 40 + 15;
  fireEvent(hours, new Event('scrollend'));
  expect(onChange.mock.calls).toEqual([['09:00']]);
  // Pressed while the column is still scrolling.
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
