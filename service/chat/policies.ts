import { DAY, dayOf, HttpError, routes, type Call } from '../core';
import { chatOf } from './chat-of';

/** The next midnight in China. */
const midnight = (call: Call): string =>
  new Date(`${dayOf(call.clock.now() + DAY)}T00:00+08:00`).toISOString();

/** Approve or reject a kind of request for the rest of the day, so that the assistant does not ask again. */
export default routes((on) => {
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
});
