import { pause } from '@/platform/pause';
import { failRequests } from '@/testing/simulation/failing-requests';

const SLOW_MS = 4000;

/** Lets a simulator delay, break and fail the requests of the page and its panel. `onRequest` is called before each. */
export function interceptRequests(onRequest: () => void) {
  const send = globalThis.fetch;
  let streams: AbortController[] = [];
  let isNextPageSlow = false;
  let runningChanges = 0;

  globalThis.fetch = async (input, init) => {
    onRequest();
    const url = input instanceof Request ? input.url : String(input);
    if (isNextPageSlow && url.includes('/kb/read')) {
      isNextPageSlow = false;
      const response = await send(input, init);
      await pause(SLOW_MS);
      return response;
    }
    if (!url.includes('/kb/edit/events')) return send(input, init);
    const stream = new AbortController();
    streams.push(stream);
    init?.signal?.addEventListener('abort', () => stream.abort());
    return send(input, { ...init, signal: stream.signal });
  };
  const { failNext } = failRequests((method, url) => method === 'POST' && url.includes('/kb/edit/'));
  const sendOrFail = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (init?.method !== 'POST') return sendOrFail(input, init);
    runningChanges += 1;
    try {
      return await sendOrFail(input, init);
    } finally {
      runningChanges -= 1;
    }
  };

  function breakStreams(): void {
    for (const stream of streams) stream.abort();
    streams = [];
  }
  return {
    failNext,
    breakStreams,
    slowDownNextPage: () => (isNextPageSlow = true),
    isChanging: () => runningChanges > 0,
    stop(): void {
      breakStreams();
      globalThis.fetch = send;
    },
  };
}
