import { remainingWaitMs, unansweredRequests } from '@/core/http/unanswered-requests';

/**
 * A paid request for one contact, stored on the device from before it is sent until its outcome is known: a second one would be
 * charged too.
 */
export function unansweredOrder(kind: string, contactKey: string) {
  const find = () => unansweredRequests.of(kind).find(({ items }) => items.includes(contactKey));
  let token = '';
  return {
    /** Returns whether an earlier request may still be at work. */
    begin(ms: number): boolean {
      const request = unansweredRequests.beginOne(kind, contactKey, { ms });
      token = request.token;
      return request.isRepeated;
    },
    /** Keeps the request that `begin` has stored, even if it has expired before its response. */
    keep: (ms: number): void => unansweredRequests.keep(token, ms),
    forget: (): void => unansweredRequests.forget(find()?.token ?? ''),
    /** How long its result may still appear; 0 if there is none. */
    remainingMs(maxMs: number): number {
      const request = find();
      return request ? remainingWaitMs(request, maxMs) : 0;
    },
  };
}
