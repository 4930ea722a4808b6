import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { describe, expect, it, vi } from 'vitest';
import type { DateRange } from './date-range';
import { GeneralDateField } from './GeneralDateField';
import { GeneralDateRangeCalendar, type GeneralDateRangeCalendarProps } from './GeneralDateRangeCalendar';

const picker = () => document.querySelector<HTMLInputElement>('input[type=date]');
const setUp = (value = '') => {
  vi.useFakeTimers();
  const onChange = vi.fn<(date: string) => void>();
  render(<GeneralDateField value={value} min="2026-03-02" onChange={onChange} />);
  fireEvent.click(screen.getByRole('button', { name: value || '不限' }));
  return onChange;
};

describe('GeneralDateField', () => {
  it('reports a picked date once, also when it arrives just after blur', () => {
    const onChange = setUp();
    const input = picker();
    if (!input) throw new Error('no picker');
    expect(input.min).toBe('2026-03-02');
    fireEvent.blur(input);
    vi.advanceTimersByTime(100);
    input.value = '2026-03-09';
    fireEvent(input, new Event('change'));
    vi.advanceTimersByTime(100);
    expect(onChange.mock.calls).toEqual([['2026-03-09']]);
    expect(picker()).toBeNull();
  });

  it('removes the picker and reports no date when it is dismissed or emptied', () => {
    const onChange = setUp('2026-03-09');
    fireEvent.blur(picker() as HTMLElement);
    vi.advanceTimersByTime(150);
    expect(picker()).toBeNull();
    fireEvent.click(screen.getByRole('button', { name: '2026-03-09' }));
    const input = picker() as HTMLInputElement;
    input.value = '';
    fireEvent(input, new Event('change'));
    expect([picker(), onChange.mock.calls.length]).toEqual([null, 0]);
    fireEvent.click(screen.getByRole('button', { name: '清除日期' }));
    expect(onChange.mock.calls).toEqual([['']]);
  });
});

function Live(props: Partial<GeneralDateRangeCalendarProps>) {
  const [range, setRange] = useState<DateRange>({ start: '', end: '' });
  return <GeneralDateRangeCalendar {...props} {...range} onChange={setRange} />;
}
const day = (date: string) => screen.getByRole('button', { name: date });

describe('GeneralDateRangeCalendar', () => {
  it('picks a range over a month end and confirms it only when it is complete', async () => {
    const user = userEvent.setup();
    const onConfirm = vi.fn<() => void>();
    render(<Live initialMonth="2026-03-20" onConfirm={onConfirm} min="2026-03-03" />);
    await user.click(day('2026-03-02'));
    expect(screen.getByText('请选择开始日期')).toBeTruthy();
    await user.click(day('2026-04-02'));
    expect(screen.getByText('2026年4月')).toBeTruthy();
    expect(screen.getByText('2026-04-02 → 选择结束日期')).toBeTruthy();
    await user.click(screen.getByRole('button', { name: '确定' }));
    expect(onConfirm).not.toHaveBeenCalled();
    await user.click(day('2026-03-30'));
    expect(screen.getByText('2026-03-30 → 2026-04-02')).toBeTruthy();
    await user.click(screen.getByRole('button', { name: '确定' }));
    expect(onConfirm).toHaveBeenCalledTimes(1);
  });

  it('moves between days by keyboard, across months', async () => {
    const user = userEvent.setup();
    render(<Live initialMonth="2026-01" />);
    day('2026-01-01').focus();
    await user.keyboard('{End}');
    await vi.waitFor(() => expect(document.activeElement).toBe(day('2026-01-31')));
    await user.keyboard('{PageDown}');
    await vi.waitFor(() => expect(document.activeElement).toBe(day('2026-02-28')));
    await user.keyboard('{ArrowRight}');
    await vi.waitFor(() => expect(document.activeElement).toBe(day('2026-03-01')));
    await user.keyboard('{Enter}');
    expect(screen.getByText('2026-03-01 → 选择结束日期')).toBeTruthy();
  });
});
