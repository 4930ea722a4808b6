import type { ChatId, ChatMessage, MessageId } from '../types';
import { sameId } from '../messages/chat-id';
import type { StreamStartOptions } from '../stream-state';

/** One question with its answer, over all the connections that it takes. */
export interface Turn {
  /** What was sent; nothing when the turn was begun elsewhere or before a restart. */
  sent: StreamStartOptions | null;
  /** The service has taken what was sent. */
  isAccepted: boolean;
  /** Its stream has said why there will be no answer, and so has a notice. */
  isRejected?: boolean;
  /** Given up without knowing whether the service has it, or has answered it; the next contact will tell. */
  isOutcomeUnknown: boolean;
  /** Last message of the chat when it was sent. */
  previousId: MessageId | undefined;
  /** The assistant has said or asked something. */
  hasAnswer: boolean;
  title: string | null;
  /** The end of a replay has been announced. */
  isReplayed: boolean;
}

/** Tells the sender, once, whether the service has taken what was sent. */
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
      isOutcomeUnknown: false,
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

  /** The message shown since the send, until the service's copy replaces it. */
  waitingMessageId = (chatId: ChatId): string | null => this.get(chatId)?.sent?.waitingMessageId ?? null;

  isBeingSent(chatId: ChatId, message: ChatMessage): boolean {
    const turn = this.get(chatId);
    return !!turn && !turn.isOutcomeUnknown && sameId(turn.sent?.waitingMessageId, message.id);
  }

  clear(): void {
    this.#turns.clear();
  }
}
