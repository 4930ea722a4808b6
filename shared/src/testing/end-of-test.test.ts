import { expect, test, vi } from 'vitest';
import { testService } from '../../../service/testing';
import { apiCall, sendChange } from '@/core/http';
import { pauseInSession } from '@/core/session/current-session';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';

const service = testService({ as: 'complete' });
const showLate = () => Toast.show({ type: 'info', text1: 'late' });

test('a test leaves requests, timers and a notice behind', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  service.hold('PATCH /chats/:id');
  void sendChange('PATCH', '/chats/101', { title: 'a' }, 'repeatable').then(showLate);
  void pauseInSession(20).then(() => apiCall('/chats'));
  void pause(20).then(() => apiCall('/agents'));
  setInterval(() => void apiCall('/user-info/u-complete'), 20);
  Toast.show({ type: 'error', text1: 'old' });
  vi.useFakeTimers({ toFake: ['setInterval'] });
  requestAnimationFrame(() => {});
});

test('nothing of them reaches the next test', async () => {
  expect.soft(Toast.getState().message).toBeNull();
  await pause(100);
  expect.soft(service.requests.map(({ path }) => path)).toEqual([]);
  expect.soft(Toast.getState().message).toBeNull();
});

test('frames continue after a test that has replaced the intervals', async () => {
  expect(await new Promise(requestAnimationFrame)).toBeGreaterThan(0);
});
