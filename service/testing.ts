import { afterEach, beforeEach } from 'vitest';
import { ACCOUNTS, type AccountName } from './account/seed';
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
}

/**
 * Creates a fresh in-process service for each test of the file and routes the client's requests to it. Call
 * it at the top of the file or of a `describe`; `as` signs a seed account in before each test.
 */
export function testService({ as, ...options }: ServiceOptions & { as?: AccountName } = {}): TestService {
  const current = {} as TestService;
  const { fetch: realFetch, XMLHttpRequest: realUploads } = globalThis;
  beforeEach(() => {
    const service = createService(options);
    Object.setPrototypeOf(current, service);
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
  afterEach(() => {
    Object.assign(globalThis, { fetch: realFetch, XMLHttpRequest: realUploads });
  });
  return current;
}
