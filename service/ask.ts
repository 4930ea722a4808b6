import { ACCOUNTS, type AccountName } from './account/seed';
import type { Service } from './core/service';
import { openSession } from './core/sessions';

export type SendRequest = (method: string, path: string, body?: unknown) => Promise<Response>;

/** Sends a request to the REST base, signed in as a seed account or as a guest. */
export function requestAs(service: Service, name?: AccountName): SendRequest {
  const token = name && openSession(service.world, ACCOUNTS[name].user_id).token;
  return (method, path, body) => {
    const isForm = body instanceof FormData;
    const headers = {
      ...(isForm ? {} : { 'content-type': 'application/json' }),
      ...(token ? { authorization: `Bearer ${token}` } : {}),
    };
    const init = { method, headers, ...(body ? { body: isForm ? body : JSON.stringify(body) } : {}) };
    return service.fetch(new Request(`http://service.test/w/x/web${path}`, init));
  };
}
