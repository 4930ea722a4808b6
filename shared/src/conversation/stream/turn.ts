import type { ChatId, ChatMessage, MessageId } from '../types';
import type { StreamStartOptions } from '../stream-state';

/** A message and its answer, across all of their connections. */
export interface Turn {
  /** The sent message; null if the turn was started elsewhere or before a restart. */
  sent: StreamStartOptions | null;
  /** Whether the service has accepted the message. */
  isAccepted: boolean;
  /** The stream reported an error instead of an answer, and the user has seen it. */
  isRejected?: boolean;
  /** After a 504 the service may still be at work: how often to look for the message before it counts as lost. */
  lateChecks?: number;
  /** The last message of the chat at the time of sending. */
  previousId: MessageId | undefined;
  /** Whether the assistant has sent text or a question. */
  hasAnswer: boolean;
  /** The chat's title, as last streamed. */
  title: string | null;
  /** Whether the end of a replay has been emitted. */
  isReplayed: boolean;
}

/** Calls `onSettled` once: whether the service has accepted the message. */
export function notifySender(turn: Turn, accepted: boolean): void {
  turn.isAccepted ||= accepted;
  const { onSettled } = turn.sent ?? {};
  if (!onSettled) return;
  turn.sent = { ...(turn.sent as StreamStartOptions), onSettled: undefined };
  onSettled(accepted);
}

export class Turns {
  readonly #turns = new Map<string, Turn>();

  begin(chatId: ChatId, sent: StreamStartOptions | null, messages: ChatMessage[]): Turn {
    const turn: Turn = {
      sent,
      isAccepted: sent === null,
      previousId: messages.at(-1)?.id,
      hasAnswer: false,
      title: null,
      isReplayed: false,
    };
    this.#turns.set(String(chatId), turn);
    return turn;
  }

  get = (chatId: ChatId): Turn | undefined => this.#turns.get(String(chatId));

  end(chatId: ChatId): void {
    this.#turns.delete(String(chatId));
  }

  /** Returns the local message's id until the service's copy replaces it. */
  waitingMessageId = (chatId: ChatId): string | null => this.get(chatId)?.sent?.waitingMessageId ?? null;

  clear(): void {
    this.#turns.clear();
  }
}
