import { act, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useCrossPlatformEvent } from '@/platform/events';
import { pause } from '@/platform/pause';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { testService } from '../../../../service/testing';
import { ChatEmptyCaseSection } from './explore/ChatEmptyCaseSection';
import { PrebuiltPromptButtons } from './prompts/PrebuiltPromptButtons';
import { useQuickPrompts } from './prompts/use-quick-prompts';

const service = testService({ as: 'complete' });
beforeEach(() => {
  startRouter('/chat');
  vi.spyOn(console, 'error').mockReturnValue();
});
const filled: unknown[] = [];
const Listener = () => {
  useCrossPlatformEvent('setPrebuildPrompt', (request) => void filled.push(request));
  return null;
};
/** Data requested before the login is known would be requested for a guest first, and again for the user. */
const OnceSignedIn = ({ children }: { children: React.ReactNode }) =>
  useAuthContext((state) => state.isAuthenticated) ? children : null;
const opened = vi.fn();
const draw = (part: React.ReactNode) => {
  filled.length = 0;
  opened.mockClear();
  render(
    <>
      <Listener />
      <OnceSignedIn>{part}</OnceSignedIn>
    </>,
    { wrapper: ClientStores },
  );
  return userEvent.setup();
};
const tab = (name: string) => screen.findByRole('tab', { name });

it('quick prompts fill the composer or open a page, and can be replaced by the next batch', async () => {
  const user = draw(<PrebuiltPromptButtons selectedConversationId={-1} onUrlPreview={opened} />);
  await user.click(await screen.findByText('客户说价格太高，怎么回？'));
  expect(filled).toEqual([{ prompt: '客户说价格太高，怎么回？' }]);
  await user.click(screen.getByText('欧盟电池新规对出口商意味着什么'));
  expect(opened).toHaveBeenCalledWith(expect.objectContaining({ title: '欧盟电池新规对出口商意味着什么' }));

  const more = screen.getByText('换一批');
  service.faults.add({ path: '/content/quick-prompt/items', status: 500, times: 1 });
  await user.click(more);
  await waitFor(() => expect(more.ariaDisabled).toBe('false'));
  screen.getByText('客户说价格太高，怎么回？');
  await user.click(more);
  await user.click(await screen.findByText('写一封三句话的开发信'));
  expect(filled).toHaveLength(2);
  await user.click(more);
  await user.click(await screen.findByText('春季展会日历即将公布'));
  expect([opened.mock.calls.length, filled.length]).toEqual([1, 2]);
});

it('reads the quick prompts again after a sign-in', async () => {
  localStorage.clear();
  const { result } = renderHook(() => ({ auth: useAuthStore(), prompts: useQuickPrompts() }), {
    wrapper: ClientStores,
  });
  await waitFor(() => expect(result.current.prompts.batchNumber).toBe(1));
  service.signIn('complete');
  await act(() => result.current.auth.getState().checkAuthStatus());
  await waitFor(() => expect(result.current.prompts.batchNumber).toBe(2));
});

it('reserves no space for quick prompts that fail to load repeatedly', async () => {
  service.faults.add({ path: '/content/config', status: 500 });
  draw(<PrebuiltPromptButtons selectedConversationId={-1} onUrlPreview={opened} />);
  await waitFor(() => expect(console.error).toHaveBeenCalledTimes(1));
  window.dispatchEvent(new Event('focus'));
  await waitFor(() => expect(console.error).toHaveBeenCalledTimes(2));
  await waitFor(() => expect(document.querySelector('[data-quick-prompts=settled]')).toBeTruthy());
  expect(document.querySelector('[data-exchanged]')).toBeNull();
});

it('shows a failure only in the tab concerned and reloads it when it is opened', async () => {
  service.faults.add({ path: '/content/explore/items', offline: true, times: 1 });
  const user = draw(<ChatEmptyCaseSection isMobile={false} onCasePress={opened} onUrlPreview={opened} />);
  await screen.findByText('内容加载失败，请稍后重试');
  await user.click(await tab('案例'));
  const card = (await screen.findByText('一封让采购当天回复的开发信')).closest('article')!;
  await user.click(within(card).getByText('做同款'));
  expect(filled).toEqual([{ prompt: expect.stringContaining('开发信'), revealComposer: true }]);
  expect(opened).not.toHaveBeenCalled();
  await user.click(within(card).getByText('查看案例'));
  expect(opened).toHaveBeenCalledWith(expect.objectContaining({ sharingHash: 'case+4/lance' }));

  await user.click(await tab('直播回放'));
  await screen.findByText('暂无内容');
  service.faults.add({ path: '/content/explore/items', offline: true, times: 1 });
  await user.click(await tab('精选'));
  await user.click(await screen.findByText('点击重试'));
  await screen.findByText('开发信训练营');
});

it('keeps visible examples when reloading fails', async () => {
  const user = draw(<ChatEmptyCaseSection isMobile={false} onCasePress={opened} onUrlPreview={opened} />);
  await user.click(await tab('案例'));
  await screen.findByText('一封让采购当天回复的开发信');
  service.faults.add({ path: '/content/explore/items', offline: true });
  const tabs = () => service.sent('GET /content/explore/tags').length;
  const before = tabs();
  const now = Date.now();
  vi.spyOn(Date, 'now').mockReturnValue(now + 2 * 3_600_000);
  window.dispatchEvent(new Event('focus'));
  await waitFor(() => expect(tabs()).toBeGreaterThan(before));
  await act(() => pause(100));
  screen.getByText('一封让采购当天回复的开发信');
  vi.mocked(Date.now).mockRestore();
});
