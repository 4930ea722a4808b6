import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { ActionMenu } from '../menu';
import { GeneralPressable } from '../pressable';
import { ControlGroup } from './ControlGroup';

const focused = () => document.activeElement?.textContent;
const choices = (chosen: string, disabled = '') => (
  <>
    <ControlGroup role="radiogroup" label="市场">
      {['德国', '法国', '波兰', '美国'].map((name) => (
        <GeneralPressable
          key={name}
          accessibilityRole="radio"
          disabled={name === disabled}
          webDomProps={{ 'aria-checked': name === chosen }}
          onPress={() => {}}
        >
          {name}
        </GeneralPressable>
      ))}
    </ControlGroup>
    <button type="button">提交</button>
  </>
);

it('is one tab stop that starts at the selection, moves by arrow keys and handles removed controls', async () => {
  const user = userEvent.setup();
  const { rerender } = render(choices('法国'));
  const seen: unknown[] = [];
  for (const key of [
    '{Tab}',
    '{ArrowRight}',
    '{ArrowRight}',
    '{ArrowRight}',
    '{Tab}',
    '{Shift>}{Tab}{/Shift}',
  ]) {
    await user.keyboard(key);
    seen.push(focused());
  }
  expect(seen).toEqual(['法国', '波兰', '美国', '美国', '提交', '美国']);
  screen.getByText('提交').focus();
  rerender(choices('德国', '美国'));
  await user.keyboard('{Shift>}{Tab}{/Shift}');
  expect(focused()).toBe('德国');
});

function RowMenu({ name }: { name: string }) {
  const [open, setOpen] = useState(false);
  const actions = [{ label: '删除', run: () => {} }];
  return (
    <ActionMenu {...{ name, open, actions }} onOpenChange={setOpen} placement="bottom" width={100}>
      {(trigger) => <GeneralPressable {...trigger}>{name}</GeneralPressable>}
    </ActionMenu>
  );
}

it('an arrow key that opens a menu does not move on to the next control', async () => {
  const user = userEvent.setup();
  render(
    <ControlGroup label="客群">
      <RowMenu name="德国" />
      <RowMenu name="法国" />
    </ControlGroup>,
  );
  await user.keyboard('{Tab}{ArrowDown}');
  expect(screen.getByRole('menu', { name: '德国' })).toBe(document.activeElement);
  await user.keyboard('{Escape}');
  expect(focused()).toBe('德国');
});
