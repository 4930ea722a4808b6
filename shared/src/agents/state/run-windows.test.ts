import { expect, test, vi } from 'vitest';
import { agents } from '../../../../service/agents/seed';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { SimulatedClient } from '@/conversation/testing/simulated-client';
// Imported statically, because dynamic imports do not resolve under fake timers.
import '@/conversation/stream/connection-module';
import { Toast } from '@/platform/toast';
import { pass } from '@/testing/simulation/simulate';
import { separateWindows } from '@/testing/simulation/windows';
import { STILL_ANSWERING } from '../model/run-chat';

const service = testService({ as: 'complete', clock: realClock() });
const AGENT_ID = 7;
const CHAT_OF_AGENT = 103;

test('when four windows run an agent and the first run fails, only one of the others starts another', async () => {
  vi.useFakeTimers();
  for (const level of ['error', 'info', 'log'] as const) vi.spyOn(console, level).mockReturnValue();
  const notice = vi.spyOn(Toast, 'show');
  const stop = separateWindows();
  // Otherwise a daily search could start during the test.
  for (const agent of service.world.get(agents)) agent.schedule_enabled = false;
  const windows = [1, 2, 3, 4].map(() => new SimulatedClient());
  await pass(2000);
  // Makes the first run fail: it needs the chat's status, which it tries to read twice.
  service.faults.add({ path: `/chats/${CHAT_OF_AGENT}/stream-status`, status: 503, slow: 500, times: 2 });
  const runs: Promise<number | null>[] = [];
  const onAccepted = vi.fn<() => void>();
  for (const client of windows) {
    runs.push(client.run(() => client.account.runs.runAgentHeadless(AGENT_ID, { onAccepted })));
    await pass(50);
  }
  await pass(30_000);
  expect(await Promise.all(runs)).toEqual([null, CHAT_OF_AGENT, CHAT_OF_AGENT, CHAT_OF_AGENT]);
  expect(service.sent(`POST /chats/${CHAT_OF_AGENT}/messages`)).toHaveLength(1);
  // The others have started it too, as far as their users can tell.
  expect(onAccepted).toHaveBeenCalledTimes(3);
  expect(notice).not.toHaveBeenCalledWith(expect.objectContaining({ text1: STILL_ANSWERING }));
  for (const client of windows) client.close();
  stop();
});
