import { REFUSAL_NOTICES } from '@/core/errors/refused-codes';
import { isPermanentRefusal } from '@/core/http/lost-response';
import { showGlobalErrorNotice } from '@/design/theme';
import type { ChatId, ChatMessage, MessageId } from '../types';
import type { ChatSession } from '../chat-session';
import { compareStreamEventIds } from '../messages/event-ids';
import { findLastMessageIndex, replaceAt } from '../messages/find-message';
import { refreshAfterTurn } from '../recovery/read-stored';
import { fetchChatStreamStatus } from '../recovery/stream-status';
import type { ChatStreamConnection } from './connection';
import type { StreamEvent } from './frame';
import { NON_RETRIABLE_SSE_ERROR_CODES, readRefusal, reasonOfRefusal } from './refusal';
import { NO_NOTICE } from './settle-send';

/** Reasons for closing a connection while the answer continues. */
const ANSWER_CONTINUES = new Set(['server_draining', 'stream_max_lifetime']);

/**
 * Handles the events of a chat's connection. "done": the answer is complete; "closed": the connection has ended, with
 * or without a complete answer.
 */
export class ConnectionOutcome {
  constructor(private readonly session: ChatSession) {}

  opened({ chatId, options }: ChatStreamConnection): void {
    const { streams, states } = this.session;
    console.info('[SSE] Connection opened for chat', chatId);
    streams.markArrived(chatId);
    if (options.isResume) states.setSSEState(chatId, 'resumed');
  }

  done(connection: ChatStreamConnection, frame: StreamEvent): void {
    const { chatId } = connection;
    const { session } = this;
    const { streams, states, recovery, loader, account } = session;
    console.info('[SSE] Stream done for chat', chatId);
    // A connection resumed near the end may have received no other frame.
    const answerId =
      frame.mid ?? frame.message_id ?? connection.answerId ?? states.getSSEState(chatId).currentMid;
    this.#saveOutcome(chatId, answerId, frame);
    const hasNoAnswer = frame.reason === 'no_active_stream' || frame.stream_active === false;
    if (hasNoAnswer || !connection.turn.isAccepted) {
      // The recovery checks whether the answer is running elsewhere, and whether an unconfirmed message was received.
      streams.close(chatId);
      void recovery.handleStreamEnd(chatId);
      return;
    }
    streams.completeAnswer(chatId, connection.turn);
    session.save(chatId);
    if (answerId !== null) loader.awaitStoredAnswer(chatId, answerId);
    if (account) void refreshAfterTurn(session, chatId);
  }

  closed({ chatId, hasEnded }: ChatStreamConnection, reason: string | undefined): void {
    const { streams, recovery } = this.session;
    streams.close(chatId);
    if (hasEnded) streams.finishTurn(chatId);
    else if (reason && ANSWER_CONTINUES.has(reason)) recovery.handleStreamLoss(chatId);
    else void recovery.handleStreamEnd(chatId);
  }

  /** Handles an error response (its HTTP status) or a broken connection (status 0). */
  failed(connection: ChatStreamConnection, status: number, body: string): void {
    const { chatId, hasEnded } = connection;
    const { streams, recovery, account } = this.session;
    streams.close(chatId);
    if (hasEnded) {
      streams.finishTurn(chatId);
      return;
    }
    console.error('[SSE] Connection error for chat', chatId, status);
    const { code, text } = readRefusal(body);
    const hasFinalCode = code !== null && NON_RETRIABLE_SSE_ERROR_CODES.has(code);
    if (!hasFinalCode && !isPermanentRefusal(status)) {
      recovery.handleStreamLoss(chatId, status);
      return;
    }
    if (!connection.options.isResume) connection.turn.refusal = reasonOfRefusal({ code, text });
    const refusal = { code, description: text, error: text };
    // Of the final codes, only those about points and membership are reported. The recovery reports other refusals.
    const notice = REFUSAL_NOTICES.get(code ?? undefined);
    if (notice) showGlobalErrorNotice(refusal, { fallback: notice });
    // The stored messages restore the question that could not be answered.
    if (account) void recovery.syncMessagesFromServer(chatId, hasFinalCode ? NO_NOTICE : refusal);
    else recovery.handleStreamLoss(chatId);
  }

  /**
   * Handles a connection without data: the service may be thinking, or the connection dead. Its status tells
   * which.
   */
  async silent(connection: ChatStreamConnection): Promise<void> {
    const { chatId } = connection;
    const { streams, recovery } = this.session;
    connection.resetSilence();
    const status = await fetchChatStreamStatus(chatId);
    if (streams.connection(chatId) !== connection) return;
    const [newest, received] = [status?.last_event_id, connection.lastEventId];
    const isBehind = !!newest && (!received || compareStreamEventIds(newest, received) > 0);
    if (status?.active && !isBehind) return;
    streams.close(chatId);
    if (connection.hasEnded) streams.finishTurn(chatId);
    else recovery.handleStreamLoss(chatId);
  }

  #saveOutcome(chatId: ChatId, id: MessageId | null, { intent, kb_used }: StreamEvent): void {
    const outcome: Partial<ChatMessage> = {
      ...(Array.isArray(intent) ? { intent } : {}),
      ...(typeof kb_used === 'boolean' ? { kb_used } : {}),
    };
    if (id === null || !Object.keys(outcome).length) return;
    this.session.messages.change(chatId, (messages) =>
      replaceAt(messages, findLastMessageIndex(messages, id), (message) => ({ ...message, ...outcome })),
    );
  }
}
