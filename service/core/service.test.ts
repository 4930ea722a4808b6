import { describe, expect, test } from 'vitest';
import { ACCOUNTS, type AccountName } from '../account/seed';
import { DAY, frozenClock, HOUR, MINUTE } from './clock';
import { defineJob } from './jobs';
import { createService, type Service } from './service';
import { HttpError } from './responses';
import { openSession } from './sessions';
import { eventStream, type Frame } from './stream';
import { Call } from './call';
import { parseWorlds, stringifyWorlds } from './data-file';
import { defineData } from './world';

/** Sends requests as a seed account and parses the JSON responses. */
function as(service: Service, name: AccountName) {
  const { token } = openSession(service.world, ACCOUNTS[name].user_id);
  return async (method: string, path: string, body?: unknown) => {
    const response = await service.fetch(
      new Request(`http://service.test/w/x/web${path}`, {
        method,
        headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json', origin: 'null' },
        ...(body ? { body: JSON.stringify(body) } : {}),
      }),
    );
    return { status: response.status, headers: response.headers, body: await response.json() };
  };
}
const silent = { log: () => {} };

describe('a world', () => {
  test("stores a user's changes in order and by page, hidden from other users", async () => {
    const service = createService();
    const ask = as(service, 'complete');
    const { status, body: made } = await ask('POST', '/chats', { name: '新的会话' });
    expect(status).toBe(201);
    const page = await ask('GET', '/chats?page=1&pageSize=4');
    expect(page.body).toMatchObject({ total: 31, pageSize: 4 });
    // The pinned chat stays first, the new one follows.
    expect(page.body.data.map((chat: { id: number }) => chat.id).indexOf(made.data.id)).toBe(1);

    const stranger = as(service, 'quota');
    expect((await stranger('DELETE', `/chats/${made.data.id}`)).status).toBe(404);
    expect((await ask('DELETE', `/chats/${made.data.id}`)).status).toBe(200);
    expect((await ask('GET', `/chats/${made.data.id}`)).status).toBe(404);
  });

  test('expires sessions by its clock and makes a view session read-only', async () => {
    const clock = frozenClock();
    const service = createService({ clock });
    const ask = as(service, 'complete');
    clock.advance(31 * DAY);
    expect((await ask('GET', '/chats')).status).toBe(401);

    const handed = await service.fetch(
      new Request('http://x.test/web/session/handoff/exchange', {
        method: 'POST',
        body: '{"code":"view-complete"}',
      }),
    );
    const { view_token } = (await handed.json()).data;
    const headers = { authorization: `Bearer ${view_token}` };
    const look = await service.fetch(new Request('http://x.test/web/chats', { headers }));
    const change = await service.fetch(
      new Request('http://x.test/web/chats/101', { method: 'DELETE', headers }),
    );
    expect([look.status, change.status, (await change.json()).code]).toEqual([200, 403, 20003]);
  });
});

const finished = defineData('test-finished', (): { what: string; at: number }[] => []);
const painting = defineJob<{ what: string }>('test-painting', {
  stages: { mixing: MINUTE, painting: 2 * MINUTE },
  finish: (world, { what }, { at }) => void world.get(finished).push({ what, at }),
});

test('a job follows the clock and writes its result once', async () => {
  const service = createService();
  const { world, clock } = service;
  const ask = as(service, 'complete');
  const startedAt = clock.now();
  painting.start(world, { what: 'wall' });
  clock.advance(MINUTE);
  expect(painting.all(world)).toMatchObject([{ stage: 'painting', done: false }]);
  clock.advance(HOUR);
  await ask('GET', '/chats');
  await ask('GET', '/chats');
  expect(painting.all(world)).toMatchObject([{ stage: 'painting', done: true }]);
  expect(world.get(finished)).toEqual([{ what: 'wall', at: startedAt + 3 * MINUTE }]);
});

test('refuses reasons that the client would replace by a general text', () => {
  for (const text of ['请填写公司的英文名。'.repeat(9), 'Not found'])
    expect(() => new HttpError(400, text)).toThrow('does not show');
});

test('faults apply as often as set and only to their paths', async () => {
  const service = createService(silent);
  const ask = as(service, 'complete');
  service.faults.add({ method: 'GET', path: '/chats/:id', times: 1, status: 402, code: 40001 });
  expect((await ask('GET', '/chats')).status).toBe(200);
  expect(await ask('GET', '/chats/101')).toMatchObject({ status: 402, body: { code: 40001 } });
  expect((await ask('GET', '/chats/101')).status).toBe(200);

  const removeFault = service.faults.add({ path: '/*', offline: true });
  await expect(ask('GET', '/chats')).rejects.toThrow('Failed to fetch');
  removeFault();
  service.faults.add({ path: '/chats', notJson: true });
  await expect(ask('GET', '/chats')).rejects.toThrow(SyntaxError);
  expect((await ask('GET', '/unknown/path')).status).toBe(501);
});

const streamOf = (clock = frozenClock(), cutAfter?: number) => {
  const service = createService({ clock });
  const call = new Call(service, new Request('http://x.test/'), '', '/', {}, new Uint8Array(), undefined);
  call.cutAfter = cutAfter;
  let ended = false;
  const response = eventStream(call, async function* ({ pause }): AsyncGenerator<Frame> {
    try {
      for (let n = 1; n <= 3; n += 1) {
        yield { id: `1-${n}`, data: { n } };
        if (!(await pause(1000))) return;
      }
    } finally {
      ended = true;
    }
  });
  return { response, clock, ended: () => ended };
};

describe('an event stream', () => {
  test('arrives whole, or ends where a fault cuts it', async () => {
    expect(await streamOf().response.text()).toBe(
      [1, 2, 3].map((n) => `id: 1-${n}\ndata: {"n":${n}}\n\n`).join(''),
    );
    await expect(streamOf(frozenClock(), 2).response.text()).rejects.toThrow('Failed to fetch');
  });

  test('waits for a held clock and stops its generator when the reader cancels', async () => {
    const { response, clock, ended } = streamOf(frozenClock({ hold: true }));
    const reader = response.body!.getReader();
    await reader.read();
    const second = reader.read();
    clock.advance(1000);
    expect(new TextDecoder().decode((await second).value)).toContain('"n":2');
    void reader.read();
    await reader.cancel();
    expect(ended()).toBe(true);
  });
});

test('stored files keep their bytes after a restart', () => {
  const parts = { files: [Buffer.from('PDF'), new Uint8Array([0, 255])] };
  const [stored] = Object.values(
    parseWorlds(stringifyWorlds({ x: { data: { born: 0, parts, ids: {} }, ahead: 0 } })),
  );
  expect(stored?.data.parts['files']).toEqual([new Uint8Array([80, 68, 70]), new Uint8Array([0, 255])]);
});
