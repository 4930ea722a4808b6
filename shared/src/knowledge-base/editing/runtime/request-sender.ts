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
   * Sends a draft as a request. A refused one stays in the draft.
   * @param pagePath the page that the request is about, unless it quotes one
   */
  send(role: EditRole, draft: EditDraft, pagePath?: string | null): Promise<void>;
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
  /** The last request of each role, with the draft from which it was built. */
  const lastRequests = new Map<EditRole, { prompt: string; draft: EditDraft }>();

  /**
   * Posts a request, again after a lost response. With the same id the service carries it out only once, so the id of an
   * equal unconfirmed request is reused.
   */
  async function post(role: EditRole, draft: EditDraft, prompt: string, reusedId?: string) {
    const { journal } = states.roleBucket(role);
    const { sessionId } = journal;
    const unconfirmed = storage.readUnconfirmed(role);
    const isSame = unconfirmed?.text === prompt && unconfirmed.sessionId === sessionId;
    const previous = isSame && unconfirmed.requestId ? unconfirmed : null;
    const requestId = reusedId ?? previous?.requestId ?? newRequestId();
    const after = previous?.after ?? journal.lastSeq;
    const request: AcceptedRequest = { sent: draft, text: prompt, sessionId, after, time: Date.now() };
    if (!isSettled(journal, request)) states.showPending(role, request);
    storage.writeUnconfirmed(role, { ...request, requestId });
    const first = await sendPrompt(role, requestId, prompt);
    const response = isResponseLost(first) ? await sendPrompt(role, requestId, prompt) : first;
    // After disposal the entry stays: a new panel shows the text as unsent until the request appears.
    if (!isOutcomeUnknown(response) && !states.isDisposed()) storage.writeUnconfirmed(role, null);
    return { requestId, request, response };
  }

  /** Posts a request to the role's conversation, or to a new one if the service requires it. */
  async function deliver(
    role: EditRole,
    draft: EditDraft,
    prompt: string,
  ): Promise<{ accepted: AcceptedRequest } | { failure: KbFailure }> {
    const connectionFailure = await connection.ensureSession(role);
    if (connectionFailure) return { failure: connectionFailure };
    const { requestId, request, response } = await post(role, draft, prompt);
    if (response.success) return { accepted: request };
    if (response.reason !== 'edit_session_unbound') return { failure: response };
    const sessionFailure = await connection.startRoleSession(role);
    if (sessionFailure) return { failure: sessionFailure };
    const retried = await post(role, draft, prompt, requestId);
    return retried.response.success ? { accepted: retried.request } : { failure: retried.response };
  }

  /** Returns the text to send. If the draft cannot be sent now, shows why and returns null. */
  function preparePrompt(role: EditRole, draft: EditDraft, pagePath?: string | null): string | null {
    const typed = typedRequest(draft.text);
    const { journal, sending, phase } = states.roleBucket(role);
    if (!typed) states.focusTextField();
    else if (sending) return null;
    else if (phase === 'loading') toast('正在连接对话，请稍候再发');
    else if (journal.running) toast('正在处理，这轮做完再发');
    else {
      const { text, truncated } = buildPrompt(draft, pagePath);
      if (utf8Bytes(typed) <= MAX_INPUT_BYTES && text.endsWith(typed)) {
        if (truncated) toast('引用已截断');
        return text;
      }
      states.change(role, { error: '内容太长，没有发送；请缩短，或分几次发送' });
    }
    return null;
  }

  return {
    async send(role, draft, pagePath) {
      const prompt = preparePrompt(role, draft, pagePath);
      if (prompt === null) return;
      states.change(role, { sending: true, error: '' });
      lastRequests.set(role, { prompt, draft });
      stopper.forget(role);

      await stopper.pendingStop(role);
      const result = await deliver(role, draft, prompt);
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
        storage.writeUnconfirmed(role, { ...accepted, sessionId, after: 0 });
        tracker.removeArrived(role);
        return;
      }
      tracker.track(role, accepted);
      states.saveDraft(role, withoutRequest(states.draftOf(role), draft));
    },
    draftOfPrompt(role, prompt) {
      const last = lastRequests.get(role);
      return last?.prompt === prompt ? last.draft : { text: parseEditUserMessage(prompt).text, quotes: [] };
    },
  };
}
