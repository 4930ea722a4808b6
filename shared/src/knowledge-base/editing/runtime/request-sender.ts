import { isOutcomeUnknown, isResponseLost } from '@/core/http/lost-response';
import { randomUuid } from '@/core/random-id';
import type { KbFailure } from '../../api/result';
import { withoutRequest, type EditDraft } from '../request/draft';
import { buildPrompt, MAX_INPUT_BYTES, typedRequest, utf8Bytes } from '../request/prompt';
import type { SendTicket } from '../request/send-ticket';
import { sendPrompt } from '../service';
import type { Connection } from './connection';
import type { RoleStore } from './role-store';
import type { SendTickets } from './send-tickets';
import type { TurnStopper } from './turn-stopper';

/** Sends a draft as a request about a page, unless it quotes one. A refused request returns to the text field. */
export type SendRequest = (draft: EditDraft, pagePath?: string | null) => Promise<void>;

export function createRequestSender(
  store: RoleStore,
  connection: Connection,
  stopper: TurnStopper,
  tickets: SendTickets,
): SendRequest {
  /** Returns the text to send. If the draft cannot be sent now, shows why and returns null. */
  function preparePrompt(draft: EditDraft, pagePath: string | null): string | null {
    const typed = typedRequest(draft.text);
    const { journal, sending, phase } = store.state;
    if (!typed) store.focusTextField();
    else if (sending) return null;
    else if (phase === 'loading') store.toast('正在连接对话，请稍候再发');
    else if (journal.running) store.toast('正在处理，这轮做完再发');
    else if (utf8Bytes(typed) > MAX_INPUT_BYTES)
      store.change({ error: '内容太长，没有发送；请缩短，或分几次发送' });
    else {
      const { text, truncated } = buildPrompt(draft, pagePath);
      if (truncated) store.toast('引用已截断');
      return text;
    }
    return null;
  }

  /** Where the request can appear: after the end of the log, or after the place of an earlier version. */
  function placeOf(earlier: SendTicket | undefined): Pick<SendTicket, 'sessionId' | 'after'> {
    const { sessionId, lastSeq } = store.state.journal;
    return { sessionId, after: earlier?.sessionId === sessionId ? earlier.after : lastSeq };
  }

  /**
   * Posts the request to the current conversation, or to a new one if the service has closed that.
   * @returns `isUnclear` if the service may have received the request in spite of a failure
   */
  async function deliver(
    { id, text }: SendTicket,
    earlier: SendTicket | undefined,
  ): Promise<{ failure: KbFailure | null; isUnclear: boolean }> {
    let isUnclear = false;
    const post = async () => {
      tickets.setPlace(id, placeOf(earlier));
      const first = await sendPrompt(store.role, id, text);
      isUnclear ||= isOutcomeUnknown(first);
      const last = isResponseLost(first) ? await sendPrompt(store.role, id, text) : first;
      return last.success ? null : last;
    };
    let failure = (await connection.prepareToSend()) ?? (await post());
    if (failure?.reason === 'edit_session_unbound')
      failure = (await connection.startSession()) ?? (await post());
    return { failure, isUnclear };
  }

  /** The draft can contain requests that came back (`returned`) and that the service may still carry out. */
  function createTicket(draft: EditDraft, text: string) {
    const { returned = [] } = draft;
    // An earlier version whose response was lost. With the same id, the service carries out only one of them.
    const earlier = returned.find(
      (ticket) => ticket.state === 'sending' && draft.text.includes(ticket.draft.text),
    );
    // Requests with the same text look the same in the conversation, so the new ticket stands for them too.
    const others = returned.filter((ticket) => ticket.text !== text);
    const ticket: SendTicket = {
      id: earlier?.id ?? randomUuid(),
      draft: { ...draft, returned: others },
      text,
      ...placeOf(earlier),
      time: Date.now(),
      state: 'sending',
    };
    return { ticket, earlier, isRepetition: others.length < returned.length };
  }

  /** Removes the request from the text field. One that a button sends, such as "save", need not be there. */
  function removeFromTextField(request: EditDraft): void {
    const field = store.state.draft;
    // Only whole lines: a line that the user has typed may begin with the same words.
    if (`\n${field.text}\n`.includes(`\n${request.text}\n`)) store.saveDraft(withoutRequest(field, request));
  }

  return async (draft, pagePath = null) => {
    const text = preparePrompt(draft, pagePath);
    if (text === null) return;
    const { ticket, earlier, isRepetition } = createTicket(draft, text);
    store.change({ sending: ticket.id, error: '' });
    removeFromTextField(draft);
    tickets.add(ticket);
    void tickets.updateRevisions();
    stopper.dropPendingStop();
    await stopper.afterLastStop();
    const { failure, isUnclear } = await deliver(ticket, earlier);
    const mayAppear = !failure || isUnclear || isRepetition;
    // Otherwise a stop meant for this request would end the next turn, such as one from another window.
    if (!mayAppear) stopper.dropPendingStop();
    store.change({ sending: null });
    tickets.finishSending(ticket.id, failure, mayAppear);
  };
}
