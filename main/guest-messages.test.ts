import { expect, test, vi } from 'vitest';
import { createGuestMessages } from './guest-messages';

test('queues the newest 50 messages for the first callback only', () => {
  const messages = createGuestMessages();
  for (let number = 1; number <= 51; number += 1) messages.processMessage(number);
  const first: unknown[] = [];
  const second: unknown[] = [];
  const stop = messages.onHostMessage((_event: unknown, message: unknown) => first.push(message));
  messages.onHostMessage((_event: unknown, message: unknown) => second.push(message));
  expect(first).toEqual(Array.from({ length: 50 }, (_, index) => index + 2));
  stop?.();
  stop?.();
  messages.processMessage('late');
  expect(first).toHaveLength(50);
  expect(second).toEqual(['late']);
});

test('a failing callback does not affect the others; empty messages are dropped', () => {
  const quiet = [vi.spyOn(console, 'error'), vi.spyOn(console, 'warn')];
  for (const spy of quiet) spy.mockImplementation(() => {});
  const messages = createGuestMessages();
  const callback = vi.fn();
  messages.onHostMessage(() => {
    throw new Error('broken');
  });
  messages.onHostMessage(callback);
  messages.processMessage('');
  messages.processMessage({ text: 'hello' });
  expect(callback.mock.calls).toEqual([[{}, { text: 'hello' }]]);
  expect(messages.onHostMessage('no function')).toBeUndefined();
});
