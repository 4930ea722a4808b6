import { REFUSAL_NOTICES } from '@/core/errors/refused-codes';
import { isPermanentRefusal } from '@/core/http/lost-response';
import { showGlobalErrorNotice } from '@/design/theme';
import type { ChatId, ChatMessage, MessageId } from '../types';
import type { ChatSession } from '../chat-session';
import { compareStreamEventIds } from '../messages/event-ids';
import { findLastMessage, replaceAt } from '../messages/find-message';
import { fetchChatStreamStatus } from '../recovery/stream-status';
import type { ChatStreamConnection } from './connection';
import type { StreamEvent } from './frame';
import { NON_RETRIABLE_SSE_ERROR_CODES, readRefusal } from './refusal';
import { ALREADY_SHOWN } from './settle-send';

/** Reasons for which the service ends a connection, but not the answer. */
const GOES_ON = new Set(['server_draining', 'stream_max_lifetime']);

/** What becomes of a chat when its connection opens, falls silent or ends. */
export class ConnectionOutcome {
  constructor(private readonly session: ChatSession) {}

  opened({ chatId, options }: ChatStreamConnection): void {
    const { streams, states } = this.session;
    console.info('[SSE] Connection opened for chat', chatId);
    streams.arrived(chatId);
    if (options.isResume)
      states.setSSEState(chatId, { isReconnecting: false, recoveryPhase: 'sse_resuming' });
  }

  done(connection: ChatStreamConnection, frame: StreamEvent): void {
    const { chatId } = connection;
    const { session } = this;
    const { streams, states, recovery, account } = session;
    console.info('[SSE] Stream done for chat', chatId);
    const isNobodys = !connection.turn.isAccepted;
    // A connection that was resumed near the end may have brought nothing else.
    const answerId =
      frame.mid ?? frame.message_id ?? connection.answerId ?? states.getSSEState(chatId).currentMid;
    this.#noteOutcome(chatId, answerId, frame);
    if (frame.reason === 'no_active_stream' || frame.stream_active === false || isNobodys) {
      // Nothing to wait for on this connection; the recovery asks whether the answer runs elsewhere, and what has become of
      // a question that nothing here has confirmed.
      streams.release(chatId);
      if (account) void recovery.handleStreamEnd(chatId);
      else states.setIdle(chatId);
      return;
    }
    connection.hasEnded = true;
    session.snapshots.forgetPartialSnapshot(chatId);
    streams.endTurn(chatId, connection.turn);
    session.save(chatId);
    if (!session.account) return;
    if (answerId !== null) session.reads.awaitStoredAnswer(chatId, answerId);
    void recovery.refreshAfterTurn(chatId);
  }

  closed({ chatId, hasEnded }: ChatStreamConnection, reason: string | undefined): void {
    const { streams, recovery } = this.session;
    streams.release(chatId);
    if (!hasEnded && reason && GOES_ON.has(reason)) recovery.handleStreamLoss(chatId);
    else if (hasEnded || !this.session.account) streams.finishTurn(chatId);
    else void recovery.handleStreamEnd(chatId);
  }

  /** The service refused the request (its HTTP status), or the connection broke (status 0). */
  failed({ chatId, hasEnded }: ChatStreamConnection, status: number, answer: string): void {
    const { streams, recovery, states, account } = this.session;
    streams.release(chatId);
    if (hasEnded) {
      streams.finishTurn(chatId);
      return;
    }
    console.error('[SSE] Connection error for chat', chatId, status);
    const { code, text } = readRefusal(answer);
    const isFinal = code !== null && NON_RETRIABLE_SSE_ERROR_CODES.has(code);
    if (!isFinal && !isPermanentRefusal(status)) {
      recovery.handleStreamLoss(chatId, status);
      return;
    }
    const notice = code === null ? undefined : REFUSAL_NOTICES.get(code);
    const refusal = { code, description: text, error: text };
    if (notice) showGlobalErrorNotice(refusal, { fallback: notice });
    // The stored messages bring back the question that could not be answered.
    if (account) void recovery.syncMessagesFromServer(chatId, isFinal ? ALREADY_SHOWN : refusal);
    else states.setIdle(chatId);
  }

  /** Quiet while it thinks, or dead without anybody noticing: the service knows. */
  async silent(connection: ChatStreamConnection): Promise<void> {
    const { chatId } = connection;
    const { streams, recovery } = this.session;
    connection.resetSilence();
    const status = await fetchChatStreamStatus(chatId);
    if (streams.connection(chatId) !== connection) return;
    const [newest, held] = [status?.last_event_id, connection.lastEventId];
    const isBehind = !!newest && (!held || compareStreamEventIds(newest, held) > 0);
    if (status?.active && !isBehind) return;
    streams.release(chatId);
    if (connection.hasEnded) streams.finishTurn(chatId);
    else recovery.handleStreamLoss(chatId);
  }

  #noteOutcome(chatId: ChatId, id: MessageId | null, { intent, kb_used }: StreamEvent): void {
    const outcome: Partial<ChatMessage> = {
      ...(Array.isArray(intent) ? { intent } : {}),
      ...(typeof kb_used === 'boolean' ? { kb_used } : {}),
    };
    if (id === null || !Object.keys(outcome).length) return;
    this.session.messages.change(chatId, (messages) =>
      replaceAt(messages, findLastMessage(messages, id), (message) => ({ ...message, ...outcome })),
    );
  }
}
