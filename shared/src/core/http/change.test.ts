import { beforeEach, describe, expect, test, vi } from 'vitest';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';
import { testService } from '../../../../service/testing';
import { betweenSessions } from '../session/current-session';
import { deleteAccount } from '../auth/sign-in-api';
import { cancelBackgroundCheckTaskItem } from '@/bgcheck/api';
import { claimMemberGift } from '@/chat/landing/gift/api';
import { cancelWechatSubscription } from '@/credit/wechat-subscription';
import { markEmailAsRead } from '@/mailbox/api';
import { pauseOutreachPoolMember } from '@/outreach/calls/members';
import { retryOutreachFailedStep } from '@/outreach/calls/workflows';
import { FILE_TIMEOUT_MS } from '../timeouts';
import type { ApiResult } from './api-result';
import { sendChange } from './change';
import { running } from './once';
import { STATE_UNKNOWN } from './read-before-action';
import { readBody } from './read-response';
import { unansweredRequests } from './unanswered-requests';

const service = testService({ as: 'complete' });
const sentTo = (path: string) => service.requests.filter((request) => request.path === path);

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.removeItem('sw.requests.unanswered');
  vi.spyOn(console, 'error').mockReturnValue();
});

/** Lets the simulated time pass until the request has ended. */
async function ended<Result>(request: Promise<Result>): Promise<Result> {
  const state = { isOver: false };
  const run = request.finally(() => (state.isOver = true));
  while (!state.isOver) await vi.advanceTimersByTimeAsync(1000);
  return run;
}

const LOST = { cutAfter: 0 };
const LATE = { status: 504, notJson: true };
const NEVER = { slow: 3_600_000 };

const remove = () => sendChange('DELETE', '/chats/101', null, 'repeatable');
describe('a repeatable change', () => {
  test.each([LOST, LATE, NEVER])('is sent again after %j', async (fault) => {
    service.faults.add({ path: '/chats/:id', ...fault, times: 1 });
    expect((await ended(remove())).error).toBeUndefined();
    expect(sentTo('/chats/101')).toHaveLength(2);
  });

  test.each([
    [LOST, { offline: true }, 5],
    [LATE, { offline: true }, 5],
    [LATE, LATE, 25],
  ])('succeeds if %j is followed by %j for %i seconds', async (first, then, seconds) => {
    service.faults.add({ path: '/chats/:id', ...first, times: 1 });
    setTimeout(service.faults.add({ path: '/chats/:id', ...then }), seconds * 1000);
    expect((await ended(remove())).error).toBeUndefined();
  });

  test('has succeeded if there is nothing left to delete, but not to change', async () => {
    await ended(remove());
    expect(await ended(remove())).toEqual({ status: 204 });
    const pin = sendChange('PUT', '/chats/101/pin', { is_pinned: true }, 'repeatable');
    expect(await ended(pin)).toMatchObject({ status: 404 });
  });

  test('fails if the gateway gives up for half a minute', async () => {
    service.faults.add({ path: '/chats/:id', ...LATE });
    expect(await ended(remove())).toMatchObject({ status: 504 });
  });
});

test('an account that is not found does not count as deleted, which would remove the data on the device', async () => {
  service.faults.add({ path: '/auth/account', status: 404 });
  expect(await ended(deleteAccount({ user_id: 'u-complete', type: 'phone' }))).toMatchObject({ status: 404 });
});

const rate = () => sendChange('POST', '/feedbacks/file', { file_id: 1, rating: 5 }, 'once');
const tokens = () =>
  sentTo('/feedbacks/file').map(({ query }) => new URLSearchParams(query).get('client_token'));
/** Like a payment, whose code is in the response. */
const order = () =>
  sendChange('POST', '/feedbacks/file', { file_id: 1, rating: 5 }, 'once', {
    parse: (response) => readBody(response as ApiResult<{ data?: object }>, ({ data }) => data),
  });
describe('a change that is made once', () => {
  test.each([LOST, LATE, NEVER])('keeps its token after %j', async (fault) => {
    service.faults.add({ path: '/feedbacks/file', ...fault, times: 1 });
    expect((await ended(rate())).error).toBeUndefined();
    await ended(rate());
    const [first, again, next] = tokens();
    expect(first).toBe(again);
    expect(next).not.toBe(first);
  });

  test.each([
    { lost: 5, statuses: [500, 403, 201] },
    { lost: 1, statuses: [403, 201] },
  ])(
    'keeps its token until it succeeds, whatever a repetition is refused for: %o',
    async ({ lost, statuses }) => {
      service.faults.add({ path: '/feedbacks/file', offline: true, times: lost });
      service.faults.add({ path: '/feedbacks/file', status: 403, times: 1 });
      for (const status of statuses) expect(await ended(rate())).toMatchObject({ status });
      expect(new Set(tokens()).size).toBe(1);
    },
  );

  test('gets a new token after its only attempt was refused', async () => {
    service.faults.add({ path: '/feedbacks/file', status: 403, times: 1 });
    await ended(rate());
    await ended(rate());
    expect(new Set(tokens()).size).toBe(2);
  });

  test('keeps its token if the response lacks the data', async () => {
    const body = { success: true, data: null };
    service.faults.add({ path: '/feedbacks/file', afterwards: true, body, times: 1 });
    expect(await ended(order())).toHaveProperty('error');
    await ended(order());
    expect(new Set(tokens()).size).toBe(1);
  });

  test('keeps its token for most of an hour, and gets a new one after two, when the code of a payment is no longer valid', async () => {
    const heal = service.faults.add({ path: '/feedbacks/file', offline: true });
    await ended(rate());
    vi.setSystemTime(Date.now() + 50 * 60_000);
    await ended(rate());
    expect(new Set(tokens()).size).toBe(1);
    heal();
    vi.setSystemTime(Date.now() + 2 * 3_600_000);
    await ended(rate());
    expect(tokens().at(-1)).not.toBe(tokens()[0]);
  });

  test('is joined by a second press', async () => {
    const [one, other] = await ended(Promise.all([rate(), rate()]));
    expect(one).toBe(other);
    expect(tokens()).toHaveLength(1);
  });

  test('keeps the token that an earlier version has stored', async () => {
    const fingerprintOfBody = '7xa5ur8irbmo';
    const request = { scope: 'POST /feedbacks/file', items: [fingerprintOfBody], token: 'earlier' };
    const stored = { ...request, until: Date.now() + 60_000 };
    localStorage.setItem('sw.requests.unanswered', JSON.stringify([stored]));
    await ended(rate());
    expect(tokens()).toEqual(['earlier']);
  });
});

const rateAndFind = (stored: number[] = [], isCostly = false, readingSeconds = 0) =>
  sendChange(
    'POST',
    '/feedbacks/file',
    { file_id: 1, rating: 5 },
    {
      isCostly,
      read: async () => {
        if (readingSeconds) await pause(readingSeconds * 1000);
        return { data: [...stored], status: 200 };
      },
      idsOf: (ids) => ids,
      find: (ids, isNew) => ids.find(isNew),
    },
  );
test('a change whose result can be found is joined by a second press after 40 seconds', async () => {
  service.faults.add({ path: '/feedbacks/file', slow: 50_000, times: 1 });
  const first = rateAndFind();
  await vi.advanceTimersByTimeAsync(40_000);
  expect(await ended(rateAndFind())).toBe(await first);
  // The service does not recognize it by a token.
  expect(tokens()).toEqual([null]);
});

test.each([[[500]], [[500, 429]]])(
  'a change that the service makes after the request has timed out is found by the next press: %j',
  async (statuses) => {
    service.faults.add({ path: '/feedbacks/file', slow: 3_600_000, times: 1 });
    for (const status of statuses.slice(1)) service.faults.add({ path: '/feedbacks/file', status, times: 1 });
    const stored: number[] = [];
    for (const status of statuses) expect(await ended(rateAndFind(stored))).toMatchObject({ status });
    stored.push(7);
    expect(await ended(rateAndFind(stored))).toMatchObject({ data: 7 });
    // Its outcome is known, so the next press is a new change.
    expect(await ended(rateAndFind(stored))).toMatchObject({ status: 201 });
  },
);

/** Each request creates a record, whatever its response. */
const create = (name: string) =>
  sendChange<number, number[]>(
    'POST',
    '/feedbacks/file',
    { name },
    {
      isCostly: true,
      read: async () => ({ data: tokens().map((_, nth) => nth), status: 200 }),
      idsOf: (ids) => ids,
      idOf: (id) => id,
      find: (ids, isNew) => ids.find(isNew),
    },
  );
test('two changes of one kind whose responses are lost have a result each; the next press makes another', async () => {
  for (const slow of [1000, 5000]) service.faults.add({ path: '/feedbacks/file', slow, ...LOST, times: 1 });
  expect(await ended(Promise.all([create('a'), create('b')]))).toMatchObject([{ data: 0 }, { data: 1 }]);
  await ended(create('a'));
  expect(tokens()).toHaveLength(3);
});

test('a change succeeds if only its repetition by the browser was refused', async () => {
  service.faults.add({ path: '/feedbacks/file', status: 409, times: 1 });
  expect(await ended(create('a'))).toEqual({ data: 0, status: 200 });
});

const findOlder = () =>
  sendChange('POST', '/feedbacks/file', null, {
    isCostly: false,
    read: async () => ({ data: 'older', status: 200 }),
    find: (record) => record,
  });
test('a refusal stays one although an older record looks like the result, also at the next press', async () => {
  service.faults.add({ path: '/feedbacks/file', status: 409, times: 2 });
  expect(await ended(findOlder())).toMatchObject({ status: 409 });
  expect(await ended(findOlder())).toMatchObject({ status: 409 });
});

/** The service has made the change by the time of the second attempt. */
const finish = () =>
  sendChange('POST', '/feedbacks/file', null, {
    isCostly: false,
    read: async () => ({ data: tokens().length > 1, status: 200 }),
    find: (isDone) => isDone || undefined,
  });
test('a press succeeds if it is refused because an earlier one has made the change meanwhile', async () => {
  service.faults.add({ path: '/feedbacks/file', offline: true, times: 1 });
  service.faults.add({ path: '/feedbacks/file', status: 409, times: 1 });
  expect(await ended(finish())).toMatchObject({ status: 500 });
  const again = finish();
  await vi.advanceTimersByTimeAsync(5000);
  // The first press has waited for the result already.
  expect(tokens()).toHaveLength(2);
  expect(await ended(again)).toEqual({ data: true, status: 200 });
});

async function signOutAndIn() {
  await betweenSessions(async () => undefined);
  service.signIn('complete');
}
const shownText = () => (Toast.getState().visible ? Toast.getState().message?.text1 : null);
test.each([
  { isCostly: true, readingSeconds: 0, waitSeconds: 120 },
  { isCostly: true, readingSeconds: 10, waitSeconds: 120 },
  { isCostly: false, readingSeconds: 0, waitSeconds: 30 },
  { isCostly: false, readingSeconds: 3600, waitSeconds: 30 },
])(
  'after signing in again, a press waits $waitSeconds s for the result and says so beside other notices: %o',
  async ({ isCostly, readingSeconds, waitSeconds }) => {
    const release = service.hold('POST /feedbacks/file');
    void rateAndFind([], isCostly);
    await vi.advanceTimersByTimeAsync(100);
    await ended(signOutAndIn());
    Toast.show({ type: 'error', text1: '批准失败' });
    void rateAndFind([], isCostly, readingSeconds);
    await vi.advanceTimersByTimeAsync(5000);
    expect(shownText()).toBe('批准失败');
    await vi.advanceTimersByTimeAsync(5000);
    Toast.show({ type: 'success', text1: '复制成功' });
    await vi.advanceTimersByTimeAsync((waitSeconds - 15) * 1000);
    expect(tokens()).toHaveLength(0);
    expect(shownText()).toMatch('正在确认');
    await vi.advanceTimersByTimeAsync(10_000);
    expect(shownText()).toBeNull();
    release();
    await vi.advanceTimersByTimeAsync(100);
    expect(tokens()).toHaveLength(2);
  },
);

test('a press waits no longer than until another window has the answer to the same change, and is then remembered itself', async () => {
  service.faults.add({ path: '/feedbacks/file', slow: 10_000, status: 403, times: 1 });
  const first = rateAndFind([], true);
  await vi.advanceTimersByTimeAsync(1000);
  service.faults.add({ path: '/feedbacks/file', ...LOST, times: 1 });
  // The windows share only what is stored on the device.
  running.clear();
  const second = rateAndFind([], true);
  expect(await ended(first)).toMatchObject({ status: 403 });
  await vi.advanceTimersByTimeAsync(5000);
  expect(tokens()).toHaveLength(2);
  expect(await ended(second)).toMatchObject({ status: 500 });
  expect(unansweredRequests.of('POST /feedbacks/file')).toHaveLength(1);
});

test('a press also waits for the request with which another window follows up a refused one', async () => {
  const stored: number[] = [];
  service.faults.add({ path: '/feedbacks/file', slow: 10_000, status: 403, times: 1 });
  const first = rateAndFind(stored, true);
  await vi.advanceTimersByTimeAsync(2000);
  running.clear();
  const waiting = rateAndFind(stored, true);
  await vi.advanceTimersByTimeAsync(8100);
  expect(await first).toMatchObject({ status: 403 });
  service.faults.add({ path: '/feedbacks/file', slow: 20_000, times: 1 });
  running.clear();
  void rateAndFind(stored, true);
  await vi.advanceTimersByTimeAsync(15_000);
  stored.push(7);
  expect(await ended(waiting)).toEqual({ data: 7, status: 200 });
  expect(tokens()).toHaveLength(2);
});

test('a costly change is not made again while its result cannot be looked up, however late the next press is', async () => {
  let isReadable = false;
  const approve = () =>
    sendChange('POST', '/feedbacks/file', null, {
      isCostly: true,
      read: async () =>
        isReadable ? { data: tokens().length, status: 200 } : { error: 'Bad Gateway', status: 502 },
      find: (count) => count || undefined,
    });
  service.faults.add({ path: '/feedbacks/file', ...LOST, times: 1 });
  expect(await ended(approve())).toMatchObject({ status: 500 });
  for (const minutes of [0, 10]) {
    vi.setSystemTime(Date.now() + minutes * 60_000);
    expect(await ended(approve())).toEqual(STATE_UNKNOWN);
  }
  isReadable = true;
  expect(await ended(approve())).toEqual({ data: 1, status: 200 });
});

const INVISIBLE = {
  isCostly: false,
  read: async () => ({ error: '不存在', status: 404 }),
  find: () => undefined,
};
test('names the type of a body, and of a missing one only where the service expects it', async () => {
  const types: Record<string, string | null> = {};
  const { fetch } = globalThis;
  globalThis.fetch = (input, init) => {
    const { pathname } = new URL(input as string);
    if (init?.method === 'POST')
      types[pathname.replace('/w/test/web', '')] = new Headers(init.headers).get('content-type');
    return fetch(input, init);
  };
  await ended(
    Promise.all([
      claimMemberGift(),
      cancelWechatSubscription(),
      markEmailAsRead(1),
      retryOutreachFailedStep(1, 'mail', INVISIBLE),
      cancelBackgroundCheckTaskItem(1, 0),
      pauseOutreachPoolMember(21, 1),
      sendChange('POST', '/agents/acquisition-demo', null, 'bestEffort'),
      rate(),
    ]),
  );
  const json = 'application/json';
  expect(types).toEqual({
    '/member-claim': json,
    '/recharge/subscriptions/wechat/terminate': json,
    '/email/messages/1/read': json,
    '/mission/workflows/1/steps/mail/retry': json,
    '/background-check/tasks/1/items/0/cancel': json,
    '/agents/21/outreach-pool/members/1/pause': null,
    '/agents/acquisition-demo': null,
    '/feedbacks/file': json,
  });
});

/** A connection on which a file takes five minutes. */
function slowUpload() {
  const state = { sent: 0, stored: 0 };
  globalThis.fetch = (_, init) => {
    state.sent += 1;
    return new Promise((resolve, reject) => {
      const arrival = setTimeout(() => {
        state.stored += 1;
        resolve(Response.json({ id: state.stored }));
      }, 300_000);
      init?.signal?.addEventListener('abort', () => {
        clearTimeout(arrival);
        reject(new DOMException('Aborted', 'AbortError'));
      });
    });
  };
  return state;
}
function uploadSheet(name = 'a.csv') {
  const form = new FormData();
  form.append('file', new File(['a'], name, { lastModified: 1 }));
  return sendChange('POST', '/sheets', form, INVISIBLE, { timeoutMs: FILE_TIMEOUT_MS });
}

test('a second press joins an upload that takes longer than two minutes; another file is sent', async () => {
  const upload = slowUpload();
  const first = uploadSheet();
  await vi.advanceTimersByTimeAsync(150_000);
  const other = uploadSheet('b.csv');
  expect(await ended(uploadSheet())).toBe(await first);
  expect(await ended(other)).not.toBe(await first);
  expect(upload.sent).toBe(2);
});

test('an upload ends when the user signs out', async () => {
  const upload = slowUpload();
  const sheet = uploadSheet();
  await vi.advanceTimersByTimeAsync(150_000);
  await ended(signOutAndIn());
  expect(await sheet).toMatchObject({ status: 401 });
  await vi.advanceTimersByTimeAsync(300_000);
  expect(upload).toEqual({ sent: 1, stored: 0 });
});
