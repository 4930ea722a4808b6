import { isOutcomeUnknown, isResponseLost } from '@/core/http/lost-response';
import { randomUuid } from '@/core/random-id';
import type { KbFailure } from '../../api/result';
import { withoutRequest, type EditDraft } from '../request/draft';
import { buildPrompt, MAX_INPUT_BYTES, typedRequest, utf8Bytes } from '../request/prompt';
import type { SendTicket } from '../request/send-ticket';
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
    const { journal, sending, phase } = states.stateOf(role);
    if (!typed) states.focusTextField();
    else if (sending) return null;
    else if (phase === 'loading') states.toast('正在连接对话，请稍候再发');
    else if (journal.running) states.toast('正在处理，这轮做完再发');
    else if (utf8Bytes(typed) > MAX_INPUT_BYTES)
      states.change(role, { error: '内容太长，没有发送；请缩短，或分几次发送' });
    else {
      const { text, truncated } = buildPrompt(draft, pagePath);
      if (truncated) states.toast('引用已截断');
      return text;
    }
    return null;
  }

  /**
   * Posts the request to the current conversation, or to a new one if the service has closed that.
   * @returns `mayAppear` if the service may carry it out in spite of a failure
   */
  async function deliver(
    role: EditRole,
    { id, text }: SendTicket,
    target: () => Pick<SendTicket, 'sessionId' | 'after'>,
  ): Promise<{ failure: KbFailure | null; mayAppear: boolean }> {
    const connection = connectionOf(role);
    let mayAppear = false;
    const post = async () => {
      tickets.setTarget(role, id, target());
      const first = await sendPrompt(role, id, text);
      mayAppear ||= isOutcomeUnknown(first);
      const last = isResponseLost(first) ? await sendPrompt(role, id, text) : first;
      return last.success ? null : last;
    };
    let failure = await connection.ensureSession();
    if (!failure) {
      failure = await post();
      if (failure?.reason === 'edit_session_unbound')
        failure = (await connection.startSession()) ?? (await post());
    }
    return { failure, mayAppear };
  }

  return {
    async send(role, draft, pagePath) {
      const text = preparePrompt(role, draft, pagePath);
      if (text === null) return;
      const { returned = [] } = draft;
      // The service may have an earlier version of this text, whose response was lost. With the same id it carries out only
      // one of them.
      const earlier = returned.find(
        (ticket) => ticket.state === 'sending' && draft.text.includes(ticket.draft.text),
      );
      /** The end of the log, or the place after which the earlier version may already be. */
      const target = () => {
        const { journal } = states.stateOf(role);
        const after = earlier?.sessionId === journal.sessionId ? earlier.after : journal.lastSeq;
        return { sessionId: journal.sessionId, after };
      };
      const otherRequests = returned.filter((ticket) => ticket.text !== text);
      /** The service may still carry out the earlier copy. */
      const wasSentBefore = otherRequests.length < returned.length;
      const ticket: SendTicket = {
        id: earlier?.id ?? randomUuid(),
        draft: { ...draft, returned: otherRequests },
        text,
        ...target(),
        time: Date.now(),
        state: 'sending',
      };

      states.change(role, { sending: true, error: '' });
      const field = states.stateOf(role).draft;
      // A suggested request may only be the beginning of a line that the user has typed.
      if (`\n${field.text}\n`.includes(`\n${draft.text}\n`))
        states.saveDraft(role, withoutRequest(field, draft));
      tickets.add(role, ticket);
      void tickets.updateRevisions(role);
      stopper.forget(role);
      await stopper.pendingStop(role);
      const { failure, mayAppear } = await deliver(role, ticket, target);
      const mayStart = !failure || mayAppear || wasSentBefore;
      // Otherwise a stop meant for this request would end the next turn, such as one from another window.
      if (!mayStart) stopper.forget(role);
      states.change(role, { sending: false });
      tickets.settle(role, ticket.id, failure, mayStart);
    },
  };
}
