import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { GeneralPressable } from '../pressable';
import { POPOVER_CLOSE_MS } from './constants';
import { GeneralPopover, type GeneralPopoverProps } from './GeneralPopover';

const draw = (props: Partial<GeneralPopoverProps> = {}) => (
  <GeneralPopover visible onOpenChange={() => {}} content={<button>改名</button>} {...props}>
    <button>更多</button>
  </GeneralPopover>
);

it('requests closing on an outside press and on Escape, unless disabled or inline', async () => {
  const user = userEvent.setup();
  const onOpenChange = vi.fn<(open: boolean) => void>();
  const { rerender } = render(draw({ onOpenChange }));
  await user.click(screen.getByRole('button', { name: '改名' }));
  expect(onOpenChange).not.toHaveBeenCalled();
  await user.click(screen.getByTestId('popover-catcher'));
  await user.keyboard('{Escape}');
  expect(onOpenChange.mock.calls).toEqual([[false], [false]]);

  for (const props of [{ dismissOnOutsidePress: false }, { renderInline: true }]) {
    rerender(draw({ onOpenChange, ...props }));
    expect(screen.queryByTestId('popover-catcher')).toBeNull();
    await user.keyboard('{Escape}');
  }
  expect(onOpenChange).toHaveBeenCalledTimes(2);
});

const isVisible = () => screen.queryByText('改名') !== null;
const advance = (ms: number) =>
  act(() => {
    vi.advanceTimersByTime(ms);
  });

it('fades out before it unmounts, stays if reopened meanwhile, and unmounts immediately when disabled', () => {
  vi.useFakeTimers();
  const { rerender } = render(draw());
  rerender(draw({ visible: false }));
  advance(POPOVER_CLOSE_MS - 20);
  expect(isVisible()).toBe(true);
  rerender(draw());
  advance(POPOVER_CLOSE_MS * 2);
  expect(isVisible()).toBe(true);
  rerender(draw({ visible: false }));
  advance(POPOVER_CLOSE_MS);
  expect(isVisible()).toBe(false);

  const onOpenChange = vi.fn<(open: boolean) => void>();
  rerender(draw({ onOpenChange }));
  rerender(draw({ onOpenChange, disabled: true }));
  expect(isVisible()).toBe(false);
  expect(onOpenChange).not.toHaveBeenCalled();
});

it('moves the focus from the trigger into the content on Tab, and does not press the surrounding card', async () => {
  const user = userEvent.setup();
  const onCard = vi.fn<() => void>();
  render(<GeneralPressable onPress={onCard}>{draw()}</GeneralPressable>);
  screen.getByText('更多').focus();
  await user.tab();
  expect(document.activeElement).toBe(screen.getByRole('button', { name: '改名' }));
  await user.keyboard('{Enter}');
  await user.click(screen.getByTestId('popover-catcher'));
  expect(onCard).not.toHaveBeenCalled();
});

it('a double click that closes it does not press what is behind it', () => {
  const onPage = vi.fn<() => void>();
  const { rerender } = render(draw());
  const page = document.body.appendChild(document.createElement('button'));
  page.addEventListener('click', onPage);
  fireEvent.click(screen.getByText('改名'), { detail: 1 });
  rerender(draw({ visible: false }));
  fireEvent.click(page, { detail: 2 });
  expect(onPage).not.toHaveBeenCalled();
  for (const detail of [1, 2]) fireEvent.click(page, { detail });
  expect(onPage).toHaveBeenCalledTimes(2);
  page.remove();
});
