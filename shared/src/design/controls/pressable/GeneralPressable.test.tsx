/*
 * Checks which of several nested pressables reacts to a click or key, and that a dialog inside a
 * pressable does not trigger it. The handlers record names in order, so one comparison covers both
 * missing and surplus presses.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { GeneralModal } from '../modal/GeneralModal';
import { GeneralPressable } from './GeneralPressable';

it('handles mouse, Enter and Space; only the innermost enabled one is pressed', async () => {
  const user = userEvent.setup();
  const pressed: string[] = [];
  const press = (name: string) => () => void pressed.push(name);
  render(
    <GeneralPressable accessibilityLabel="卡片" onPress={press('卡片')}>
      <GeneralPressable accessibilityLabel="删除" onPress={press('删除')}>
        ×
      </GeneralPressable>
      <GeneralPressable accessibilityLabel="锁定" disabled onPress={press('锁定')}>
        ○
      </GeneralPressable>
      <input aria-label="备注" />
    </GeneralPressable>,
  );
  await user.click(screen.getByRole('button', { name: '删除' }));
  // The disabled button swallows the click, so the card around it adds no entry either.
  await user.click(screen.getByRole('button', { name: '锁定' }));
  screen.getByRole('button', { name: '卡片' }).focus();
  await user.keyboard('{Enter}');
  // Tab moves from the card to "删除"; the next Tab skips the disabled "锁定" and reaches the input.
  await user.tab();
  await user.keyboard(' ');
  await user.tab();
  // These keys bubble from the input to the card, which ignores keys that were not pressed on
  // itself.
  await user.keyboard('a b{Enter}');
  expect(pressed).toEqual(['删除', '卡片', '删除']);
  const locked = screen.getByRole('button', { name: '锁定' });
  expect([locked.style.opacity, locked.style.cursor, locked.tabIndex]).toEqual(['0.4', 'not-allowed', -1]);
});

// The dialog is a child of the pressable in the React tree, so its clicks must be stopped before
// they bubble to `onPress`.
it('is not pressed by clicks in a dialog that it opened', () => {
  const onPress = vi.fn<() => void>();
  render(
    <GeneralPressable onPress={onPress}>
      <GeneralModal visible onClose={() => {}} title="详情" description="说明" />
    </GeneralPressable>,
  );
  fireEvent.click(screen.getByText('说明'));
  expect(onPress).not.toHaveBeenCalled();
});
