import { afterEach, expect, it, vi } from 'vitest';
import { betweenSessions, pauseInSession } from '@/core/session/current-session';
import { Toast } from '@/platform/toast';
import { cardSurface } from './card-surface';
import { showGlobalErrorNotice, showGlobalToast } from './notices';
import { getScreenInfo } from './screen-info';

afterEach(() => vi.restoreAllMocks());

it.each([
  [767, 1000, 'mobile', 'portrait'],
  [768, 768, 'tablet', 'portrait'],
  [1024, 768, 'desktop', 'landscape'],
  [1280, 800, 'wide', 'landscape'],
  [1536, 800, 'ultrawide', 'landscape'],
  ['wide', Number.NaN, 'desktop', 'landscape'],
])('a window of %s × %s is %s and %s', (width, height, breakpoint, orientation) =>
  expect(getScreenInfo(width, height)).toMatchObject({ breakpoint, orientation }),
);

it('prefers a retry over other actions, hides the toast before running it, and ignores cancelled requests', () => {
  const calls: string[] = [];
  const show = vi.spyOn(Toast, 'show').mockImplementation(() => {});
  vi.spyOn(Toast, 'hide').mockImplementation(() => void calls.push('hide'));
  showGlobalErrorNotice(new DOMException('aborted', 'AbortError'));
  expect(show).not.toHaveBeenCalled();
  showGlobalErrorNotice(new Error('x'), {
    fallback: '加载失败',
    onRetry: () => calls.push('retry'),
    action: { label: '查看', onPress: () => calls.push('action') },
  });
  const toast = show.mock.calls[0]?.[0];
  expect(toast).toMatchObject({ type: 'error', visibilityTime: 9000, props: { action: { label: '重试' } } });
  toast?.props?.action?.onPress();
  expect(calls).toEqual(['hide', 'retry']);
});

it('shows nothing about an action that ends because its user signs out', async () => {
  const show = vi.spyOn(Toast, 'show').mockImplementation(() => {});
  const action = pauseInSession(60_000).then(() => showGlobalToast('登录状态已失效，请重新登录', 'error'));
  await betweenSessions(() => action);
  expect(show).not.toHaveBeenCalled();
  showGlobalToast('已登出');
  expect(show).toHaveBeenCalledOnce();
});

it('replaces the border by a ring that extends inwards', () => {
  const surface = { backgroundColor: '#fff', borderColor: 'grey', ring: { width: 2, color: 'teal' } };
  expect(cardSurface(surface)).toMatchObject({
    borderColor: 'teal',
    boxShadow: expect.stringMatching(/^inset 0 0 0 1px teal, 0 1px 2px/),
  });
});
