import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { GeneralPressable } from '../pressable';
import { TipArea } from './TipArea';
import { Tooltip } from './Tooltip';

it('shows after the delay, also on disabled controls, and hides on pointer leave and press', () => {
  vi.useFakeTimers();
  render(
    <Tooltip content="请先选择公司后再导出" delay={200}>
      <GeneralPressable disabled>导出</GeneralPressable>
    </Tooltip>,
  );
  const trigger = screen.getByRole('button');
  const hover = (ms: number) => {
    fireEvent.pointerOver(trigger);
    act(() => {
      vi.advanceTimersByTime(ms);
    });
  };
  hover(150);
  fireEvent.pointerOut(trigger);
  act(() => {
    vi.advanceTimersByTime(300);
  });
  expect(screen.queryByRole('tooltip')).toBeNull();

  hover(200);
  expect(document.getElementById(trigger.getAttribute('aria-describedby') ?? '')?.textContent).toBe(
    '请先选择公司后再导出',
  );
  fireEvent.pointerDown(trigger);
  expect(screen.queryByRole('tooltip')).toBeNull();
});

it('a shared tooltip moves along to the next control with the same text', () => {
  vi.useFakeTimers();
  render(
    <TipArea>
      <button data-tip="收藏">A</button>
      <button data-tip="收藏">B</button>
    </TipArea>,
  );
  for (const name of ['A', 'B']) {
    fireEvent.pointerOver(screen.getByText(name));
    act(() => {
      vi.advanceTimersByTime(200);
    });
    expect(document.querySelector('[aria-describedby]')?.textContent).toBe(name);
  }
});
