import { afterAll, beforeEach } from 'vitest';
import { ACCOUNTS, type AccountName } from './account/seed';
import { compilePath } from './core/path-pattern';
import { apiPath } from './core/router';
import { createService, type Service, type ServiceOptions } from './core/service';
import { openSession } from './core/sessions';
import { fetchFromService, uploadsTo } from './page-requests';

/** Origin in the client's settings for component tests; see `tools/build/client-test-setup.ts`. */
const TEST_ORIGIN = 'http://service.test';

interface TestService extends Service {
  /** Signs the client in by storing a session where the client reads it. */
  signIn(name: AccountName): void;
  /** Bodies of the requests that the client has sent, for example `sent('POST /chats')`. */
  sent(route: string): unknown[];
  /**
   * Holds requests such as "DELETE /chats/:id" on their way until the returned function is called. For tests of what
   * happens meanwhile: on a busy machine a fixed delay can end too early.
   */
  hold(route: string): () => void;
}

/**
 * Creates a fresh in-process service for each test of the file and routes the client's requests to it. Call
 * it at the top of the file or of a `describe`; `as` signs a seed account in before each test.
 *
 * Unless a `clock` is given, time stands still for the client too, until `clock.advance`. So neither texts such as "49分钟前" nor
 * what is due depend on the machine's speed.
 */
export function testService({ as, ...options }: ServiceOptions & { as?: AccountName } = {}): TestService {
  const current = {} as TestService;
  const { fetch: realFetch, XMLHttpRequest: realUploads } = globalThis;
  const { now: runningTime } = Date;
  beforeEach(() => {
    Date.now = runningTime;
    const service = createService(options);
    // Records are sorted by their times, so no two are equal.
    let reads = 0;
    if (!options.clock) Date.now = () => service.clock.now() + (reads += 1);
    const respond = service.fetch.bind(service);
    const held = new Map<string, Promise<void>>();
    service.fetch = async (request) => {
      const path = apiPath(new URL(request.url).pathname.replace(/^\/w\/[^/]+/, '')) ?? '';
      for (const [route, released] of held) {
        const [method, pattern = ''] = route.split(' ');
        if (method === request.method && compilePath(pattern)(path)) await released;
      }
      return respond(request);
    };
    Object.setPrototypeOf(current, service);
    current.hold = (route) => {
      let release: (() => void) | undefined;
      held.set(route, new Promise((resolve) => (release = resolve)));
      return () => {
        held.delete(route);
        release?.();
      };
    };
    current.signIn = (name) => {
      const session = openSession(service.world, ACCOUNTS[name].user_id);
      const entries = {
        access_token: session.token,
        refresh_token: session.refresh_token,
        user_id: session.user_id,
        expires_at: new Date(session.expires).toISOString(),
      };
      for (const [key, value] of Object.entries(entries)) localStorage.setItem(`sw.auth.${key}`, value);
    };
    current.sent = (route) =>
      service.requests
        .filter((request) => `${request.method} ${request.path}` === route)
        .map((request) => request.body);
    if (as) current.signIn(as);
    globalThis.XMLHttpRequest = uploadsTo(service);
    globalThis.fetch = async (input, init) => {
      const url = input instanceof Request ? input.url : String(input);
      return url.startsWith(TEST_ORIGIN) ? fetchFromService(service, input, init) : realFetch(input, init);
    };
  });
  // Until the next test, the service of the last one answers what its client still sends.
  afterAll(() => {
    Object.assign(globalThis, { fetch: realFetch, XMLHttpRequest: realUploads });
    Date.now = runningTime;
  });
  return current;
}
