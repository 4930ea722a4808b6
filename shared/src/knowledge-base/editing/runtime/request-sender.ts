import { isOutcomeUnknown, isResponseLost } from '@/core/http/lost-response';
import { randomUuid } from '@/core/random-id';
import type { KbFailure } from '../../api/result';
import { withoutRequest, type EditDraft } from '../request/draft';
import { buildPrompt, MAX_INPUT_BYTES, typedRequest, utf8Bytes } from '../request/prompt';
import type { EditRole } from '../roles';
import { sendPrompt } from '../service';
import type { EditConnection } from './connection';
import type { RoleStates } from './role-states';
import type { SendTickets } from './send-tickets';
import type { TurnStopper } from './turn-stopper';

/** Sends the user's requests to the editing assistant. */
interface RequestSender {
  /**
   * Sends a draft as a request. A refused one returns to the text field.
   * @param pagePath the page that the request is about, unless it quotes one
   */
  send(role: EditRole, draft: EditDraft, pagePath?: string | null): Promise<void>;
}

export function createRequestSender(
  states: RoleStates,
  connectionOf: (role: EditRole) => EditConnection,
  stopper: TurnStopper,
  tickets: SendTickets,
): RequestSender {
  /** Returns the text to send. If the draft cannot be sent now, shows why and returns null. */
  function preparePrompt(role: EditRole, draft: EditDraft, pagePath?: string | null): string | null {
    const typed = typedRequest(draft.text);
    const { journal, sending, phase } = states.roleBucket(role);
    if (!typed) states.focusTextField();
    else if (sending) return null;
    else if (phase === 'loading') states.toast('正在连接对话，请稍候再发');
    else if (journal.running) states.toast('正在处理，这轮做完再发');
    else {
      const { text, truncated } = buildPrompt(draft, pagePath);
      if (utf8Bytes(typed) <= MAX_INPUT_BYTES && text.endsWith(typed)) {
        if (truncated) states.toast('引用已截断');
        return text;
      }
      states.change(role, { error: '内容太长，没有发送；请缩短，或分几次发送' });
    }
    return null;
  }

  return {
    async send(role, draft, pagePath) {
      const text = preparePrompt(role, draft, pagePath);
      if (text === null) return;
      const { returned = [] } = draft;
      // The service may have an earlier version of this text. With the same id it carries out only one of them.
      const earlier = returned.find(
        (ticket) => ticket.state === 'sending' && draft.text.includes(ticket.draft.text),
      );
      const id = earlier?.id ?? randomUuid();
      /** Where to send it, and the log position after which its turn comes. */
      const readTarget = () => {
        const { sessionId, lastSeq } = states.roleBucket(role).journal;
        return { sessionId, after: earlier?.sessionId === sessionId ? earlier.after : lastSeq };
      };
      const versions = returned.filter((ticket) => ticket.text !== text);

      states.change(role, { sending: true, error: '' });
      states.saveDraft(role, withoutRequest(states.roleBucket(role).draft, draft));
      tickets.add(role, {
        id,
        draft: { ...draft, returned: versions },
        text,
        ...readTarget(),
        time: Date.now(),
        state: 'sending',
      });
      void tickets.updateRevisions(role);
      stopper.forget(role);
      await stopper.pendingStop(role);

      // An earlier copy of the same text may still be carried out, even if the service refuses this one.
      let mayAppear = versions.length < returned.length;
      const post = async () => {
        tickets.move(role, id, readTarget());
        const first = await sendPrompt(role, id, text);
        mayAppear ||= isOutcomeUnknown(first);
        return isResponseLost(first) ? sendPrompt(role, id, text) : first;
      };
      async function deliver(): Promise<KbFailure | null> {
        const connection = connectionOf(role);
        const failure = await connection.ensureSession();
        if (failure) return failure;
        const response = await post();
        if (response.success) return null;
        if (response.reason !== 'edit_session_unbound') return response;
        const sessionFailure = await connection.startRoleSession();
        if (sessionFailure) return sessionFailure;
        const retried = await post();
        return retried.success ? null : retried;
      }
      const failure = await deliver();
      states.change(role, { sending: false });
      tickets.settle(role, id, failure, mayAppear);
    },
  };
}
