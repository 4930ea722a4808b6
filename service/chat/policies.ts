import { HttpError } from '../core/responses';
import { DAY, HOUR } from '../core/clock';
import type { Call } from '../core/call';
import type { Routes } from '../core/router';
import { chatOf } from './chat-of';

const CHINA_OFFSET = 8 * HOUR;

/** The next midnight in China. */
function midnight(call: Call): string {
  const local = call.clock.now() + CHINA_OFFSET;
  return new Date(local - (local % DAY) + DAY - CHINA_OFFSET).toISOString();
}

/** Approve or reject a kind of request for the rest of the day, so that the assistant does not ask again. */
export function policyRoutes(on: Routes): void {
  for (const kind of ['contacts', 'background_check'] as const) {
    const path = `/chats/:id/${kind.replace('_', '-')}-auto-policy`;
    const approve = `${kind}_auto_approve_before` as const;
    const reject = `${kind}_auto_reject_before` as const;
    const store = (call: Call, policy: string) => {
      const times = {
        [approve]: policy === 'approve' ? midnight(call) : null,
        [reject]: policy === 'reject' ? midnight(call) : null,
      };
      Object.assign(chatOf(call), times);
      return { data: times };
    };
    on.put(path, (call) => {
      const policy = call.text('policy');
      if (policy !== 'approve' && policy !== 'reject') throw new HttpError(400, '请选择同意或拒绝');
      return store(call, policy);
    });
    on.delete(path, (call) => store(call, ''));
  }
}
