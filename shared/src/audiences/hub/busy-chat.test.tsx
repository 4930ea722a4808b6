/*
 * Checks that the hub refuses a second start while the first answer is unfinished. The first run
 * is started through the store and the second through the card and its confirmation, against a
 * test service that counts the messages sent.
 */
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

test('nothing is started, and nobody is told so, while the chat of an audience is still answering', async () => {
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
  // Found before the run begins, since a card with the status 'running' has no such button.
  const again = await screen.findByRole('button', { name: '再找一批：欧洲灯具买家' });
  await act(async () => store?.getState().runAgentHeadless(7));
  // The click must meet a chat that is already answering, so the first message has to be out.
  await waitFor(() => expect(asked()).toBe(1));
  await user.click(again);
  await user.click(await screen.findByRole('button', { name: '确认找客' }));
  expect(await screen.findByText('当前对话还在回复，请稍后再开始找客')).toBeTruthy();
  expect(screen.queryByText('已开始找客，可在卡片查看进度')).toBeNull();
  // Still the one message from the store: the confirmed start sent none.
  expect(asked()).toBe(1);
});
