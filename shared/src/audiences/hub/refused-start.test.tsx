/*
 * Checks that the hub announces a run only if it was really started, once with a chat that is busy
 * and once with a service that refuses the message. `openHub` renders the hub and returns two ways
 * to start: through the card, or directly through the store. Both tests start through the store
 * first and then press the card.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { useAgentStore } from '@/agents/store';
import { pause } from '@/platform/pause';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { frozenClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { AudienceHub } from './AudienceHub';

const service = testService({ as: 'complete', clock: frozenClock({ hold: true }) });
const AUDIENCE = { id: 7, chatId: 103, name: '欧洲灯具买家' };
const sentMessages = () => service.sent(`POST /chats/${AUDIENCE.chatId}/messages`).length;

async function openHub() {
  const user = userEvent.setup();
  startRouter('/agent');
  let store: ReturnType<typeof useAgentStore> | undefined;
  function Page() {
    // Hands the store of the rendered page to the test, which cannot call hooks itself.
    store = useAgentStore();
    return (
      <>
        <AudienceHub onSelect={() => {}} />
        <ToastComponent />
      </>
    );
  }
  render(<Page />, { wrapper: ClientStores });
  const startButton = await screen.findByRole('button', { name: `再找一批：${AUDIENCE.name}` });
  const pressStart = async () => {
    await user.click(startButton);
    await user.click(await screen.findByRole('button', { name: '确认找客' }));
  };
  return {
    pressStart,
    // Bypasses the hub and passes no `onAccepted`, so this start cannot cause the success notice
    // by itself.
    startElsewhere: () => act(async () => store?.getState().runAgentHeadless(AUDIENCE.id)),
  };
}

test('does not start a run while the chat of the audience is still answering', async () => {
  const { pressStart, startElsewhere } = await openHub();
  await startElsewhere();
  await waitFor(() => expect(sentMessages()).toBe(1));
  await pressStart();
  expect(await screen.findByText('当前对话还在回复，请稍后再开始找客')).toBeTruthy();
  expect(screen.queryByText('已开始找客，可在卡片查看进度')).toBeNull();
  expect(sentMessages()).toBe(1);
});

test('does not report a run as started that was refused for lack of points', async () => {
  const { pressStart, startElsewhere } = await openHub();
  const error = '小鱼干不足，请充值';
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, error });
  // Loads the code for sending, so that the next refusal arrives before the list is reloaded.
  await startElsewhere();
  // Waits until the first refusal is complete before the card is pressed.
  expect(await screen.findByText(error)).toBeTruthy();
  await pressStart();
  // A notice that must not appear cannot be awaited, so a wrong one gets a second to show up
  // before the check.
  await act(() => pause(1000));
  expect(screen.queryByText('已开始找客，可在卡片查看进度')).toBeNull();
});
