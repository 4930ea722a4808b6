import { expect, test, vi } from 'vitest';
import { agents } from '../../../../service/agents/seed';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { SimulatedClient } from '@/conversation/testing/simulated-client';
import '@/conversation/stream/connection-module';
import { pass } from '@/testing/simulation/simulate';
import { separateWindows } from '@/testing/simulation/windows';

const service = testService({ as: 'complete', clock: realClock() });
const AGENT_ID = 7;
const ITS_CHAT_ID = 103;

test('of two windows that wait for a third one, whose run fails, only one starts a run', async () => {
  vi.useFakeTimers();
  for (const level of ['error', 'info', 'log'] as const) vi.spyOn(console, level).mockReturnValue();
  const stop = separateWindows();
  // Otherwise a daily search could start during the test.
  for (const agent of service.world.get(agents)) agent.schedule_enabled = false;
  const windows = [1, 2, 3].map(() => new SimulatedClient());
  await pass(2000);
  // The first run does not start without the chat's status, which it reads twice.
  service.faults.add({ path: `/chats/${ITS_CHAT_ID}/stream-status`, status: 503, slow: 500, times: 2 });
  const runs: Promise<number | null>[] = [];
  for (const client of windows) {
    runs.push(client.run(() => client.account.runs.runAgentHeadless(AGENT_ID)));
    await pass(50);
  }
  await pass(30_000);
  expect(await Promise.all(runs)).toEqual([null, ITS_CHAT_ID, ITS_CHAT_ID]);
  expect(service.sent(`POST /chats/${ITS_CHAT_ID}/messages`)).toHaveLength(1);
  for (const client of windows) client.close();
  stop();
});
