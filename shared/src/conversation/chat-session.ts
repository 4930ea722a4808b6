import { LATE_MS } from '@/core/http/lost-response';
import { showGlobalErrorNotice } from '@/design/theme';
import { pause } from '@/platform/pause';
import type { ChatId, MessageId } from './types';
import { sameId } from './messages/chat-id';
import { StreamEventIdStore } from './messages/event-ids';
import { whenIdle } from './messages/idle';
import { ChatMessageCache } from './messages/message-cache';
import { MessageLoader } from './messages/message-loader';
import { StoredMessages } from './messages/stored-messages';
import { forgetChatTitles } from '@/navigation/chat-titles';
import { StatusPoll } from './recovery/status-poll';
import { StreamRecovery } from './recovery/stream-recovery';
import { ChatStreamRegistry, loadConnectionModule } from './stream/chat-streams';
import { NO_NOTICE, NOT_SENT, settleSend } from './stream/settle-send';
import { StreamStates } from './stream/stream-states';
import { Turns } from './stream/turn';

interface ChatAccount {
  accessToken: string;
  userId: string;
}

/**
 * Holds all chats of a page: their messages, their streams and the recovery of broken streams. Independent of
 * React.
 */
export class ChatSession {
  readonly messages = new ChatMessageCache();
  readonly stored = new StoredMessages();
  readonly eventIds = new StreamEventIdStore();
  readonly states = new StreamStates();
  readonly turns = new Turns();
  readonly streams: ChatStreamRegistry = new ChatStreamRegistry(this);
  readonly recovery: StreamRecovery = new StreamRecovery(this);
  readonly poll: StatusPoll = new StatusPoll(this);
  readonly loader = new MessageLoader(this.messages, this.stored, {
    isRunning: (chatId, id, hasTurnEnded) =>
      this.streams.isWriting(chatId, id) ||
      (!hasTurnEnded && this.states.isBusy(chatId) && sameId(this.states.getSSEState(chatId).currentMid, id)),
    isBeingSent: (chatId, { id }) =>
      !this.states.isOutcomeUnknown(chatId) && sameId(this.turns.waitingMessageId(chatId), id),
  });
  /** The signed-in user; null for guests and while the session is lost. No answers are recovered then. */
  account: ChatAccount | null = null;
  /** The user to whom the messages in memory belong, also after the session was lost. */
  #userId: string | null = null;

  /** Sets the signed-in user. Another user gets empty chats; a renewed token changes nothing else. */
  setAccount(account: ChatAccount | null): void {
    const wasSignedIn = this.account !== null;
    this.account = account;
    if (!account) {
      this.poll.stop();
      return;
    }
    if (account.userId !== this.#userId) {
      if (this.#userId !== null) this.#clearUser();
      this.#userId = account.userId;
      void this.stored.claim(account.userId);
    }
    if (wasSignedIn) return;
    this.stored.keepsCopies = true;
    this.recovery.resumeAll();
    this.poll.restart();
  }

  /** Closes all streams for good after the user has signed out; `suspend` only interrupts them. */
  signOut(): void {
    this.streams.abandonUnsent();
    const answersToQuestions = this.turns.takeAll().filter(([, { sent }]) => sent && !sent.waitingMessageId);
    // A question stays locked while the user's answer can still arrive. The loader checks messages that were being sent.
    for (const [chatId, turn] of answersToQuestions)
      void pause(LATE_MS).then(() => settleSend(this, chatId, turn, NO_NOTICE));
    this.streams.stopAll();
    this.recovery.clear();
  }

  /** Stops all requests when the session is no longer used. `setAccount` resumes its answers. */
  suspend(): void {
    this.setAccount(null);
    this.recovery.clear();
    for (const chatId of this.states.busyChats()) this.streams.close(chatId);
  }

  /** Reads new messages of the visible chat, unless an answer is streaming there. */
  refreshWatched(): void {
    const { watched } = this.poll;
    if (watched === null || !this.account) return;
    if (this.states.isBusy(watched) || this.recovery.isRecovering(watched)) return;
    void this.loader.tryRefresh(watched, { onlyLastPage: true });
  }

  /** Saves the chat's current messages to the device. */
  save(chatId: ChatId): void {
    if (this.messages.has(chatId)) void this.stored.saveMessagesToStorage(chatId, this.messages.read(chatId));
  }

  saveLater(chatId: ChatId): void {
    whenIdle(() => this.save(chatId), { timeoutMs: 1000, fallbackDelayMs: 0 });
  }

  /** Sends a failed message again, unless the service has received it after all. */
  async resend(chatId: ChatId, messageId: MessageId): Promise<boolean> {
    try {
      return await (await loadConnectionModule()).resend(this, chatId, messageId);
    } catch (error) {
      showGlobalErrorNotice(error, { fallback: NOT_SENT });
      return false;
    }
  }

  /** Clears the messages, unless an answer is running: its next text must be appended to the existing one. */
  clearMessages(chatId: ChatId): void {
    if (this.states.isBusy(chatId)) return;
    this.messages.drop(chatId);
    this.loader.resetChat(chatId);
  }

  #clearUser(): void {
    this.signOut();
    this.poll.watch(null);
    for (const [chatId] of this.messages.chats()) this.messages.drop(chatId);
    this.loader.reset();
    this.eventIds.clear();
    forgetChatTitles();
  }
}
