import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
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
