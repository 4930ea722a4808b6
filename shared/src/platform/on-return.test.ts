import { expect, it, vi } from 'vitest';
import { detectReturn } from './detect-return';
import { onReturn } from './on-return';

const MINUTE = 60_000;

it('detects the return of the user by input, focus and network', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const callback = vi.fn();
  onReturn(callback, MINUTE);
  detectReturn();
  const after = (minutes: number, eventName: string) => {
    vi.advanceTimersByTime(minutes * MINUTE);
    window.dispatchEvent(new Event(eventName));
    return callback.mock.calls.length;
  };
  expect(after(5, 'keydown')).toBe(0);
  expect(after(600, 'pointermove')).toBe(1);
  expect(after(5, 'pointerdown')).toBe(1);
  // Input after a focus event is not reported again.
  expect([after(600, 'focus'), after(2, 'pointermove')]).toEqual([2, 2]);
  // Calls back again if the network becomes available shortly after the focus.
  expect([after(600, 'focus'), after(0, 'focus'), after(0, 'online')]).toEqual([3, 3, 4]);
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false);
  expect([after(600, 'focus'), after(0.9, 'online'), after(0.9, 'online')]).toEqual([5, 6, 6]);
  const everyReturn = vi.fn();
  onReturn(everyReturn);
  for (const name of ['focus', 'focus', 'comeback']) after(0, name);
  expect(everyReturn).toHaveBeenCalledTimes(2);
});
