// @vitest-environment jsdom
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import { ignoreAccidentalPresses, moveFocus } from './accidental-press';

afterEach(() => vi.restoreAllMocks());

test('the second press of Enter does not hit the button that replaced the first one', async () => {
  const [approve, sendNow] = [document.createElement('button'), document.createElement('button')];
  const sent = vi.fn<() => void>();
  approve.addEventListener('click', () => {
    approve.replaceWith(sendNow);
    moveFocus(sendNow);
  });
  sendNow.addEventListener('click', sent);
  document.body.append(approve);
  ignoreAccidentalPresses();
  approve.focus();
  await userEvent.keyboard('{Enter}{Enter}');
  expect(document.activeElement).toBe(sendNow);
  expect(sent).not.toHaveBeenCalled();

  const now = performance.now();
  vi.spyOn(performance, 'now').mockReturnValue(now + 1000);
  await userEvent.keyboard('{Enter}');
  expect(sent).toHaveBeenCalledOnce();
});
