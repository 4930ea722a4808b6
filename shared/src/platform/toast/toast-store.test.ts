import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showInTurn } from './show-in-turn';
import { Toast, type ToastMessage } from './toast-store';

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.runAllTimers();
});

const getVisibleTime = (message: ToastMessage): number => {
  Toast.show(message);
  let time = 0;
  while (Toast.getState().visible) {
    vi.advanceTimersByTime(100);
    time += 100;
  }
  return time;
};

test.each([
  [{ type: 'info', text1: 'a' }, 3000],
  [{ type: 'info', text1: 'a', visibilityTime: 0 }, 3000],
  [{ type: 'error', text1: 'a', visibilityTime: 5000 }, 7000],
  [{ type: 'error', text1: 'a', visibilityTime: 9000 }, 9000],
] as [ToastMessage, number][])('%o stays %i ms', (message, duration) => {
  expect(getVisibleTime(message)).toBe(duration);
});

test('a toast stays while hovered, and at least a second afterwards', () => {
  Toast.show({ type: 'info', text1: 'a' });
  vi.advanceTimersByTime(2700);
  Toast.pause();
  vi.advanceTimersByTime(10_000);
  expect(Toast.getState().visible).toBe(true);
  Toast.resume();
  vi.advanceTimersByTime(900);
  expect(Toast.getState().visible).toBe(true);
  vi.advanceTimersByTime(100);
  expect(Toast.getState().visible).toBe(false);
});

test('a toast shown during the exit animation of another one is not removed with it', () => {
  Toast.show({ type: 'info', text1: 'a' });
  Toast.hide();
  vi.advanceTimersByTime(100);
  Toast.show({ type: 'info', text1: 'b' });
  vi.advanceTimersByTime(1000);
  expect(Toast.getState()).toMatchObject({ visible: true, message: { text1: 'b' } });
});

const visibleText = () => (Toast.getState().visible ? Toast.getState().message?.text1 : null);
test('a message shown in turn waits for the visible one, and returns if another replaces it at once', () => {
  Toast.show({ type: 'info', text1: 'a' });
  showInTurn({ type: 'warning', text1: 'important' });
  expect(visibleText()).toBe('a');
  vi.advanceTimersByTime(3200);
  expect(visibleText()).toBe('important');
  Toast.show({ type: 'info', text1: 'b' });
  vi.advanceTimersByTime(3200);
  expect(visibleText()).toBe('important');
  vi.advanceTimersByTime(10_000);
  expect(visibleText()).toBeNull();
});
