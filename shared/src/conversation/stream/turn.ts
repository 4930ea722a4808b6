import type { ChatId, ChatMessage, MessageId } from '../types';
import type { StreamStartOptions } from '../stream-state';

type Stage =
  /** The service has not confirmed the message. */
  | 'sending'
  /** It may still arrive: the gateway has given up (504), or another window was sending it. */
  | 'late'
  /** The stream reported an error before a confirmation. The user has seen it. */
  | 'refused'
  /** The service is answering. */
  | 'accepted'
  /** The answer is complete, but its connection may still be open. */
  | 'ended';

/** A message and its answer, across all of their connections. */
export class Turn {
  stage: Stage;
  /** Whether the assistant has sent text or a question. */
  hasAnswer = false;
  /** Why the service has refused the message, for the user. */
  refusal: string | undefined;
  /** The chat's title, as last streamed. */
  title: string | null = null;
  /** Whether the sender knows what became of the message. */
  isSettled = false;
  readonly #onSettled: ((accepted: boolean) => void)[] = [];

  constructor(
    /** The sent message; null if the turn was started elsewhere or before a restart. */
    readonly sent: StreamStartOptions | null,
    /** The chat's last message when the turn began; may be the sent one. */
    readonly previousId: MessageId | undefined,
  ) {
    this.stage = sent ? 'sending' : 'accepted';
    if (sent?.onSettled) this.whenSettled(sent.onSettled);
  }

  get isAccepted(): boolean {
    return this.stage === 'accepted' || this.stage === 'ended';
  }

  /** Calls `onSettled` once: whether the service has accepted the message. */
  whenSettled(onSettled: (accepted: boolean) => void): void {
    this.#onSettled.push(onSettled);
  }

  settle(accepted: boolean): void {
    this.isSettled = true;
    if (accepted && !this.isAccepted) this.stage = 'accepted';
    for (const onSettled of this.#onSettled.splice(0)) onSettled(accepted);
  }
}

export class Turns {
  readonly #turns = new Map<string, Turn>();

  begin(chatId: ChatId, sent: StreamStartOptions | null, messages: ChatMessage[]): Turn {
    const turn = new Turn(sent, messages.at(-1)?.id);
    this.#turns.set(String(chatId), turn);
    return turn;
  }

  get = (chatId: ChatId): Turn | undefined => this.#turns.get(String(chatId));

  remove(chatId: ChatId): void {
    this.#turns.delete(String(chatId));
  }

  /** The local id of the sent message, which the service's copy replaces. */
  waitingMessageId = (chatId: ChatId): string | null => this.get(chatId)?.sent?.waitingMessageId ?? null;

  takeAll(): [string, Turn][] {
    const all = [...this.#turns];
    this.#turns.clear();
    return all;
  }
}
