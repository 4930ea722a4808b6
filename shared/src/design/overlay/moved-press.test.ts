// @vitest-environment jsdom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { followMovedPresses } from './moved-press';

const pressed = vi.fn<() => void>();
const at = (clientX: number) => ({ bubbles: true, cancelable: true, clientX, clientY: 50 });
let field: HTMLInputElement;
let button: HTMLButtonElement;
beforeAll(followMovedPresses);
beforeEach(() => {
  pressed.mockClear();
  [field, button] = [document.createElement('input'), document.createElement('button')];
  button.addEventListener('click', pressed);
  document.body.replaceChildren(field, button);
});

test.each([
  ['is clicked when leaving a field has moved it away', 'field', 100, 1],
  ['is not clicked when the user has moved the pointer away', 'field', 130, 0],
  ['is not clicked when no field was left', 'page', 100, 0],
] as const)('a pressed button %s', (_, focus, releasedAt, clicks) => {
  if (focus === 'field') field.focus();
  button.dispatchEvent(new MouseEvent('pointerdown', at(100)));
  // The browser clicks what contains both the pressed element and the one below the pointer.
  document.body.dispatchEvent(new MouseEvent('click', at(releasedAt)));
  expect(pressed).toHaveBeenCalledTimes(clicks);
});
