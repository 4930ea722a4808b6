import { expect, it, vi } from 'vitest';
import { tellOfComingBack } from './come-back';
import { onReturn } from './on-return';

const MINUTE = 60_000;

it('whoever sits down again at a window that never lost the focus has come back', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const look = vi.fn();
  onReturn(look, MINUTE);
  tellOfComingBack();
  const after = (minutes: number, sign: string) => {
    vi.advanceTimersByTime(minutes * MINUTE);
    window.dispatchEvent(new Event(sign));
    return look.mock.calls.length;
  };
  expect(after(5, 'keydown')).toBe(0);
  expect(after(600, 'pointermove')).toBe(1);
  expect(after(5, 'pointerdown')).toBe(1);
  // The focus has told it already.
  expect([after(600, 'focus'), after(2, 'pointermove')]).toEqual([2, 2]);
  // The first look, before the network was there, found nothing.
  expect([after(600, 'focus'), after(0, 'focus'), after(0, 'online')]).toEqual([3, 3, 4]);
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false);
  expect([after(600, 'focus'), after(0.9, 'online'), after(0.9, 'online')]).toEqual([5, 6, 6]);
  vi.useRealTimers();
});
