// @vitest-environment jsdom
import userEvent from '@testing-library/user-event';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ignoreAccidentalPresses } from './accidental-press';
import { lastMove, moveFocus } from './move-focus';

beforeAll(() => {
  // In jsdom, events have a clock of their own.
  vi.spyOn(performance, 'now').mockImplementation(() => new Event('now').timeStamp);
  ignoreAccidentalPresses();
});
afterEach(() => document.body.replaceChildren());
const waitASecond = () => void (lastMove.time -= 1000);

test('the second press of Enter does not hit the button that replaced the first one', async () => {
  const [approve, sendNow] = [document.createElement('button'), document.createElement('button')];
  const sent = vi.fn<() => void>();
  approve.addEventListener('click', () => {
    approve.replaceWith(sendNow);
    moveFocus(sendNow);
  });
  sendNow.addEventListener('click', sent);
  document.body.append(approve);
  approve.focus();
  await userEvent.keyboard('{Enter}{Enter}');
  expect(document.activeElement).toBe(sendNow);
  expect(sent).not.toHaveBeenCalled();

  waitASecond();
  await userEvent.keyboard('{Enter}');
  expect(sent).toHaveBeenCalledOnce();
});

test('Enter pressed twice or held on a button does not reach the text field that the button focuses', async () => {
  const [write, field] = [document.createElement('button'), document.createElement('textarea')];
  const pressed = vi.fn<() => void>();
  write.addEventListener('click', () => field.focus());
  field.addEventListener('keydown', ({ key }) => key === 'Enter' && pressed());
  document.body.append(write, field);
  write.focus();
  await userEvent.keyboard('{Enter}{Enter}');
  expect(document.activeElement).toBe(field);
  write.focus();
  await userEvent.keyboard('{Enter>5/}');
  expect(pressed).not.toHaveBeenCalled();

  waitASecond();
  await userEvent.keyboard('{Enter>3/}');
  expect(pressed).toHaveBeenCalledTimes(3);
  // Whoever types has seen the text.
  write.focus();
  await userEvent.keyboard('{Enter}a{Enter}');
  expect(pressed).toHaveBeenCalledTimes(4);
});
