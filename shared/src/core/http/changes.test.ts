import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { ApiResult } from './api-result';
import { CHANGES, countRequests, service } from './testing/changes-made-once';

/**
 * Each change that must not be made twice, in simulated time: its response is lost, the gateway gives up while the service is
 * still at work, the user presses again or loads the page again.
 */

/** Whether a function calls `sendChange` without naming a way of sending that allows the change to be made twice. */
const mustChangeOnce = (declaration: string) =>
  declaration
    .split(/\bsendChange(?=[(<])/)
    .slice(1)
    .some((call) => !/'(bestEffort|repeatable|followed)'/.test(call));

test('every change that must not be made twice has a row', () => {
  const src = join(import.meta.dirname, '../..');
  const names = readdirSync(src, { recursive: true, encoding: 'utf8' }).filter(
    (name) => /\.tsx?$/.test(name) && !/\.test\.|^core\/http\//.test(name),
  );
  const missing = names.flatMap((name) =>
    readFileSync(join(src, name), 'utf8')
      .split(/\n(?=(?:export )?(?:async )?(?:const|function) )/)
      .filter(mustChangeOnce)
      .map((declaration) => /(?:const|function) (\w+)/.exec(declaration)?.[1] ?? name)
      .filter((owner) => !Object.hasOwn(CHANGES, owner)),
  );
  expect(missing).toEqual([]);
});

type Trouble = 'lost' | 'late' | 'slow' | 'resent';
/** How long the service works on a change whose response is late or slow. */
const WORK_MS = { late: 8000, slow: 25_000 };
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Answers changes as a broken connection or an impatient gateway does; the service carries them out. */
function disturbChanges(trouble: Trouble, times: number): () => void {
  // `service` only inherits from the one that answers the client, which is new in each test.
  const server = Object.getPrototypeOf(service) as { fetch(request: Request): Promise<Response> };
  const answer = server.fetch.bind(server);
  let left = times;
  server.fetch = async (request) => {
    if (request.method === 'GET' || left <= 0) return answer(request);
    left -= 1;
    if (trouble === 'resent') {
      await answer(request.clone());
      return answer(request);
    }
    if (trouble === 'lost') {
      await answer(request);
      throw new TypeError('Failed to fetch');
    }
    const late = pause(WORK_MS[trouble]).then(() => answer(request));
    if (trouble === 'slow') return late;
    return new Response('<h1>504</h1>', { status: 504, headers: { 'Content-Type': 'text/html' } });
  };
  return () => void (left = 0);
}

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['error', 'info', 'warn', 'debug', 'log'] as const)
    vi.spyOn(console, level).mockReturnValue();
});

/** Lets the simulated time pass until the request has ended. */
async function ended<Result>(request: Promise<Result>): Promise<Result> {
  const state = { isOver: false };
  const run = request.finally(() => (state.isOver = true));
  while (!state.isOver) {
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(500);
  }
  return run;
}

const loadPageAgain = async () => void vi.resetModules();
async function signOutAndIn() {
  const { getGlobalAuthTokenStorage } = await import('../session/global-token-store');
  const tokens = getGlobalAuthTokenStorage();
  const session = (await tokens.getAllAuthData())!;
  await tokens.clearAuthData();
  await tokens.setAllAuthData(session);
}

describe.each(Object.entries(CHANGES))(
  '%s',
  (_, { make, as = 'complete', prepare, count = countRequests }) => {
    let before: number;
    beforeEach(() => {
      service.signIn(as);
      prepare?.();
      before = count();
    });
    const expectOnce = async (...responses: Pick<ApiResult, 'error'>[]) => {
      expect(responses.map(({ error }) => error)).toEqual(responses.map(() => undefined));
      await vi.advanceTimersByTimeAsync(60_000);
      expect(count() - before).toBe(1);
    };

    test.each<Trouble>(['lost', 'late'])(
      'is made once if the response is %s and the user presses twice',
      async (trouble) => {
        disturbChanges(trouble, 1);
        await expectOnce(...(await ended(Promise.all([make(), make()]))));
      },
    );

    test('succeeds if the browser sends it again, because the connection has broken', async () => {
      disturbChanges('resent', 1);
      expect(await ended(make())).not.toHaveProperty('error');
    });

    test.each([loadPageAgain, signOutAndIn])(
      'is made once if it takes long and the user presses again after %o',
      async (interrupt) => {
        const stop = disturbChanges('slow', 1);
        void make();
        await vi.dynamicImportSettled();
        await vi.advanceTimersByTimeAsync(1000);
        stop();
        await ended(interrupt());
        await expectOnce(await ended(make()));
      },
    );
  },
);
