import type { Failure } from './steps';

const DONE_AFTER_MS = 10_000;
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Lets the test decide what becomes of the next requests among those that `canFail` selects. */
export function failRequests(canFail: (method: string, url: string, body: unknown) => boolean) {
  const { fetch } = globalThis;
  let failures: Failure[] = [];
  globalThis.fetch = async (input, init) => {
    const url = input instanceof Request ? input.url : String(input);
    if (!canFail(init?.method ?? 'GET', url, init?.body)) return fetch(input, init);
    const failure = failures.shift() ?? 'none';
    // The service carries the request out even if the client has stopped waiting.
    const carryOut = () => fetch(input, { ...init, signal: null });
    switch (failure) {
      case 'offline':
        throw new TypeError('Failed to fetch');
      case 'refused':
        return Response.json({ error: '服务繁忙' }, { status: 503 });
      case 'rejected':
        // Some errors arrive with status 200.
        return Response.json({ success: false, error: '暂时无法处理' });
      case 'overloaded':
        return Response.json({ error: '操作太频繁，请稍后再试' }, { status: 429 });
      case 'intercepted':
        // The network of a hotel shows its own page until the user has signed in there. Browsers follow its redirect.
        return new Response('<!doctype html><title>Welcome to our Wi-Fi</title>', {
          headers: { 'Content-Type': 'text/html' },
        });
      case 'lost':
        await carryOut();
        throw new TypeError('Failed to fetch');
      case 'doneAfter504':
        void pause(DONE_AFTER_MS).then(carryOut);
        await pause(300);
        // Gateways respond with a page of their own.
        return new Response('<html><h1>504 Gateway Time-out</h1></html>', {
          status: 504,
          headers: { 'Content-Type': 'text/html' },
        });
      case 'slow': {
        // The answer to a reading is outdated when it arrives.
        const answer = (init?.method ?? 'GET') === 'GET' ? await fetch(input, init) : undefined;
        await pause(4000);
        return answer ?? fetch(input, init);
      }
      case 'none':
        return fetch(input, init);
    }
  };
  return {
    failNext(failure: Failure, times = 1): void {
      failures = Array.from({ length: times }, () => failure);
    },
    stop: (): void => void (globalThis.fetch = fetch),
  };
}
