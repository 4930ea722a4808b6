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

/**
 * Sends a draft. A refused request returns to the text field.
 * @param pagePath named in a request without quotes, since the wiki's conversation is about all its pages
 */
export type SendRequest = (draft: EditDraft, pagePath?: string | null) => Promise<void>;

export function createRequestSender(
  store: RoleStore,
  connection: Connection,
  stopper: TurnStopper,
  tickets: SendTickets,
): SendRequest {
  /** Returns the text to send; null if the draft cannot be sent now. */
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

  /** The current conversation, and its last entry when the request or its earlier version was sent: it can only appear after that. */
  function placeOf(earlier: SendTicket | undefined): Pick<SendTicket, 'sessionId' | 'after'> {
    const { sessionId, lastSeq } = store.state.journal;
    return { sessionId, after: earlier?.sessionId === sessionId ? earlier.after : lastSeq };
  }

  /**
   * Posts the request to the current conversation, or to a new one if the service has closed that.
   * @returns `mayHaveArrived`: the service may carry out the request, or its earlier version, in spite of the failure
   */
  async function deliver(
    { id, text }: SendTicket,
    earlier: SendTicket | undefined,
  ): Promise<{ failure: KbFailure | null; mayHaveArrived: boolean }> {
    let mayHaveArrived = false;
    const post = async () => {
      tickets.update(id, placeOf(earlier));
      const first = await sendPrompt(store.role, id, text);
      // Repeated if there was no response: the service carries out only one request with this id.
      const last = isResponseLost(first) ? await sendPrompt(store.role, id, text) : first;
      // Also true after a refusal such as "too many requests", which says nothing about an earlier version with this id.
      mayHaveArrived ||= isOutcomeUnknown(first);
      return last.success ? null : last;
    };
    let failure = (await connection.prepareToSend()) ?? (await post());
    if (failure?.reason === 'edit_session_unbound')
      failure = (await connection.startSession()) ?? (await post());
    return { failure, mayHaveArrived };
  }

  /** The draft can contain requests that came back (`returned`) and that the service may still carry out. */
  function createTicket(draft: EditDraft, text: string) {
    const { returned = [] } = draft;
    // For example, the response to "改短" was lost, and now the user sends "改短，加一张表". With the same id, the service carries out only
    // one of them. The id of an accepted request cannot be used again: the service would ignore the new one.
    const earlier = returned.find(
      (ticket) => ticket.state === 'sending' && draft.text.includes(ticket.draft.text),
    );
    // Then the text may be carried out even if the service refuses it now, since the earlier request may have arrived.
    const isRepetition = returned.some((ticket) => ticket.text === text);
    const ticket: SendTicket = {
      id: earlier?.id ?? randomUuid(),
      // In the conversation, a request with the same text looks like the new one, so it needs no ticket of its own.
      draft: { ...draft, returned: returned.filter((other) => other.text !== text) },
      text,
      ...placeOf(earlier),
      time: Date.now(),
      state: 'sending',
    };
    return { ticket, earlier, isRepetition };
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
    // Only needed if the conversation ends unseen, so sending does not wait for it.
    void tickets.noteRevisionBeforeTurn();
    // A stop of the previous request would end this one.
    stopper.dropPendingStop();
    await stopper.afterLastStop();
    const { failure, mayHaveArrived } = await deliver(ticket, earlier);
    const mayRun = !failure || mayHaveArrived || isRepetition;
    // If the user has stopped this request meanwhile, the stop would end another one, for example of another window.
    if (!mayRun) stopper.dropPendingStop();
    store.change({ sending: null });
    tickets.finishSending(ticket.id, failure, mayRun);
  };
}
