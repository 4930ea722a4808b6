import { isResponseLost, isOutcomeUnknown } from '@/core/http/lost-response';
import type { KbFailure } from '../../api/result';
import { editErrorText } from '../error-texts';
import { withoutRequest, type EditDraft } from '../request/draft';
import {
  buildPrompt,
  MAX_INPUT_BYTES,
  parseEditUserMessage,
  typedRequest,
  utf8Bytes,
} from '../request/prompt';
import type { AcceptedRequest } from '../request/sent-request';
import type { EditRole } from '../roles';
import { sendPrompt } from '../service';
import type { EditConnection } from './connection';
import { isSettled, type RequestTracker } from './request-tracker';
import type { RoleStates } from './role-states';
import type { TurnStopper } from './turn-stopper';

const newRequestId = (): string =>
  globalThis.crypto?.randomUUID?.() ??
  `req-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

/** Sends the user's requests to the editing assistant. */
interface RequestSender {
  /**
   * Sends a request; a refused one stays in the draft.
   * @param pagePath the page that the request is about, unless it quotes one
   */
  send(role: EditRole, request: EditDraft, pagePath?: string | null): Promise<void>;
  /** Converts the text of a sent request back to a draft; without quotes if another window has sent it. */
  draftOfPrompt(role: EditRole, prompt: string): EditDraft;
}

export function createRequestSender(
  states: RoleStates,
  connection: EditConnection,
  stopper: TurnStopper,
  tracker: RequestTracker,
): RequestSender {
  const { storage, toast } = states;
  /** The last request of each role, with the text as sent. */
  const lastRequests = new Map<EditRole, { prompt: string; request: EditDraft }>();

  /**
   * Posts a request, again after a lost response. With the same id the service carries it out only once, so the id of an
   * equal unconfirmed request is reused.
   */
  async function post(role: EditRole, sent: EditDraft, text: string, reusedId?: string) {
    const { journal } = states.roleBucket(role);
    const { sessionId } = journal;
    const unconfirmed = storage.readUnconfirmed(role);
    const isSame = unconfirmed?.text === text && unconfirmed.sessionId === sessionId;
    const previous = isSame && unconfirmed.requestId ? unconfirmed : null;
    const requestId = reusedId ?? previous?.requestId ?? newRequestId();
    const after = previous?.after ?? journal.lastSeq;
    const request: AcceptedRequest = { sent, text, sessionId, after, time: Date.now() };
    if (!isSettled(journal, request)) states.showPending(role, request);
    storage.writeUnconfirmed(role, { requestId, sent, text, sessionId, after });
    const first = await sendPrompt(role, requestId, text);
    const response = isResponseLost(first) ? await sendPrompt(role, requestId, text) : first;
    // After disposal the entry stays: a new panel shows the text as unsent until the request appears.
    if (!isOutcomeUnknown(response) && !states.isDisposed()) storage.writeUnconfirmed(role, null);
    return { requestId, request, response };
  }

  /** Posts a request to the role's conversation, or to a new one if the service requires it. */
  async function deliver(
    role: EditRole,
    sent: EditDraft,
    text: string,
  ): Promise<{ accepted: AcceptedRequest } | { failure: KbFailure }> {
    const connectionFailure = await connection.ensureSession(role);
    if (connectionFailure) return { failure: connectionFailure };
    const { requestId, request, response } = await post(role, sent, text);
    if (response.success) return { accepted: request };
    if (response.reason !== 'edit_session_unbound') return { failure: response };
    const sessionFailure = await connection.startRoleSession(role);
    if (sessionFailure) return { failure: sessionFailure };
    const retried = await post(role, sent, text, requestId);
    return retried.response.success ? { accepted: retried.request } : { failure: retried.response };
  }

  /** Returns the text to send; null after showing why the request cannot be sent. */
  function preparePrompt(role: EditRole, request: EditDraft, pagePath?: string | null): string | null {
    const typed = typedRequest(request.text);
    const { journal, sending, phase } = states.roleBucket(role);
    if (!typed) states.focusTextField();
    else if (sending) return null;
    else if (phase === 'loading') toast('正在连接对话，请稍候再发');
    else if (journal.running) toast('正在处理，这轮做完再发');
    else {
      const { text, truncated } = buildPrompt(request, pagePath);
      if (utf8Bytes(typed) <= MAX_INPUT_BYTES && text.endsWith(typed)) {
        if (truncated) toast('引用已截断');
        return text;
      }
      states.change(role, { error: '内容太长，没有发送；请缩短，或分几次发送' });
    }
    return null;
  }

  return {
    async send(role, request, pagePath) {
      const prompt = preparePrompt(role, request, pagePath);
      if (prompt === null) return;
      states.change(role, { sending: true, error: '' });
      lastRequests.set(role, { prompt, request });
      stopper.forget(role);

      await stopper.pendingStop(role);
      const result = await deliver(role, request, prompt);
      states.change(role, { sending: false });
      if ('failure' in result) {
        stopper.forget(role);
        states.showPending(role, null);
        states.showError(role, editErrorText(result.failure));
        // The request may have appeared while the client waited for the response.
        tracker.removeArrived(role);
        return;
      }
      const { accepted } = result;
      const { sessionId } = states.roleBucket(role).journal;
      if (sessionId !== accepted.sessionId) {
        // The user has started another conversation meanwhile. The request stays in the draft unless it appears there.
        const { sent, text } = accepted;
        storage.writeUnconfirmed(role, { sent, text, sessionId, after: 0 });
        tracker.removeArrived(role);
        return;
      }
      tracker.track(role, accepted);
      states.saveDraft(role, withoutRequest(states.draftOf(role), request));
    },
    draftOfPrompt(role, prompt) {
      const last = lastRequests.get(role);
      return last?.prompt === prompt ? last.request : { text: parseEditUserMessage(prompt).text, quotes: [] };
    },
  };
}
