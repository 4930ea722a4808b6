import { ACCOUNTS, type AccountName } from './account/seed';
import type { StoredMessage } from './chat/records';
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

/** Accepts each work that the assistant offers for points. The response contains the events of both parts of the answer. */
export const acceptingOffers =
  (ask: SendRequest): SendRequest =>
  async (method, path, body) => {
    const response = await ask(method, path, body);
    if (method !== 'POST' || !/^\/chats\/\d+\/messages/.test(path) || !response.ok) return response;
    const events = await response.text();
    const messages = await ask('GET', path.replace(/\?.*/, ''));
    const answer = ((await messages.json()) as { data: StoredMessage[] }).data.at(-1);
    const question = answer?.interrupts?.find((one) => one && !one.resume_value?.type);
    const offer = question?.options?.find(({ credit }) => Number(credit) > 0);
    if (question?.approval_scope !== 'ask_user_question' || !offer) return new Response(inEvents(events));
    const resume_value = { type: 'selection', value: offer.value };
    const rest = await ask(method, path, { message_id: answer?.id, resume_value });
    return new Response(inEvents(events + (await rest.text())));
  };

/** Sends each event as a piece of its own, as the service does. */
const inEvents = (text: string): ReadableStream<Uint8Array> =>
  new ReadableStream({
    start(controller) {
      for (const event of text.split(/(?<=\n\n)/)) controller.enqueue(new TextEncoder().encode(event));
      controller.close();
    },
  });
