import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { useAgentStore } from '@/agents/store';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { frozenClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { AudienceHub } from './AudienceHub';

const service = testService({ as: 'complete', clock: frozenClock({ hold: true }) });
const asked = () => service.sent('POST /chats/103/messages').length;

async function openHub() {
  const user = userEvent.setup();
  startRouter('/agent');
  let store: ReturnType<typeof useAgentStore> | undefined;
  function Page() {
    store = useAgentStore();
    return (
      <>
        <AudienceHub onSelect={() => {}} />
        <ToastComponent />
      </>
    );
  }
  render(<Page />, { wrapper: ClientStores });
  const again = await screen.findByRole('button', { name: '再找一批：欧洲灯具买家' });
  const start = async () => {
    await user.click(again);
    await user.click(await screen.findByRole('button', { name: '确认找客' }));
  };
  return { start, run: () => act(async () => store?.getState().runAgentHeadless(7)) };
}

test('nothing is started, and nobody is told so, while the chat of an audience is still answering', async () => {
  const { start, run } = await openHub();
  await run();
  await waitFor(() => expect(asked()).toBe(1));
  await start();
  expect(await screen.findByText('当前对话还在回复，请稍后再开始找客')).toBeTruthy();
  expect(screen.queryByText('已开始找客，可在卡片查看进度')).toBeNull();
  expect(asked()).toBe(1);
});

test('a run that is refused for want of points is not told as begun', async () => {
  const { start, run } = await openHub();
  const error = '小鱼干不足，请充值';
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, error });
  // What sends questions is fetched with the first one; from then on a refusal comes before the list is read again.
  await run();
  expect(await screen.findByText(error)).toBeTruthy();
  await start();
  const begun = screen.findByText('已开始找客，可在卡片查看进度', {}, { timeout: 1000 });
  await expect(begun).rejects.toThrow();
});
