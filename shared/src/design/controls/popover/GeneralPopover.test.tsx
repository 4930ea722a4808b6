import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { GeneralPressable } from '../pressable';
import { POPOVER_CLOSE_MS } from './constants';
import { GeneralPopover, type GeneralPopoverProps } from './GeneralPopover';

afterEach(() => {
  vi.useRealTimers();
});

const draw = (props: Partial<GeneralPopoverProps> = {}) => (
  <GeneralPopover visible onOpenChange={() => {}} content={<button>改名</button>} {...props}>
    <button>更多</button>
  </GeneralPopover>
);

it('asks to close on a press outside and on Escape, unless that is off or it is drawn inline', async () => {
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

const shown = () => screen.queryByText('改名') !== null;
const pass = (ms: number) =>
  act(() => {
    vi.advanceTimersByTime(ms);
  });

it('fades out before it goes; reopened meanwhile it stays; disabled it goes at once', () => {
  vi.useFakeTimers();
  const { rerender } = render(draw());
  rerender(draw({ visible: false }));
  pass(POPOVER_CLOSE_MS - 20);
  expect(shown()).toBe(true);
  rerender(draw());
  pass(POPOVER_CLOSE_MS * 2);
  expect(shown()).toBe(true);
  rerender(draw({ visible: false }));
  pass(POPOVER_CLOSE_MS);
  expect(shown()).toBe(false);

  const onOpenChange = vi.fn<(open: boolean) => void>();
  rerender(draw({ onOpenChange }));
  rerender(draw({ onOpenChange, disabled: true }));
  expect(shown()).toBe(false);
  expect(onOpenChange).not.toHaveBeenCalled();
});

it('leads the tab key from the trigger into the content and keeps presses there from the card around it', async () => {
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
