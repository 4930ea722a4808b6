import { createStore } from 'zustand/vanilla';
import { createRuns } from '@/agents/state/runs';
import { createList } from '@/agents/state/list';
import type { AgentRuns, AgentState } from '@/agents/state/types';
import { composerOf, type ComposerStore, type ComposerStores } from '@/chat/composer/composer-store';
import { watchFailedMessages } from '@/chat/composer/failed-messages';
import { createAuthStore } from '@/core/auth/auth-store';
import type { CreditState } from '@/credit/store';
import { createNavigationStore } from '@/navigation/create-navigation-store';
import { isNewChat } from '@/navigation/new-chat';
import { protectHistory } from '@/routing/history-owner';
import { SimulatedWindow } from '@/testing/simulation/windows';
import { ChatSession } from '../chat-session';
import { connectChatSession } from '../connect-chat-session';
import { createChatStore } from '../create-chat-store';

const RETRY_MS = 5000;

/** The stores of one user, which are recreated when another one signs in. */
interface Account {
  stores: ComposerStores;
  composer: ComposerStore;
  runs: AgentRuns;
  stop(): void;
}

/** A window of the client with the stores of its chats, but without a screen. */
export class SimulatedClient extends SimulatedWindow {
  readonly auth = createAuthStore();
  readonly session = new ChatSession();
  readonly chat = createChatStore(this.session);
  account: Account;
  readonly #stops: (() => void)[];

  constructor() {
    super();
    const stopSession = this.run(() => connectChatSession(this.session, this.chat, this.auth));
    this.account = this.run(() => this.#openAccount());
    this.#stops = this.run(() => [
      protectHistory(this.auth),
      this.auth.start(),
      stopSession,
      this.#followUser(),
    ]);
  }

  /** Opens a chat, as a press on its row in the list does. */
  openChat(id: number): void {
    this.run(() => this.account.stores.navigation.getState().handlerSelectConversationById(id));
  }

  get chatId(): number {
    return this.account.stores.navigation.getState().selectedConversationId;
  }
  get messages() {
    return this.chat.getState().getMessagesFromMemory(this.chatId);
  }
  get isBusy(): boolean {
    return this.account.composer.isBusy(this.chatId);
  }

  override close(): void {
    super.close();
    this.run(() => {
      this.account.stop();
      for (const stop of this.#stops) stop();
    });
  }

  #openAccount(): Account {
    const { store: navigation, load, follow } = createNavigationStore(this.auth);
    const credit = createStore(
      () =>
        ({ account: { member_expired: false }, refreshCredit: async () => true }) as unknown as CreditState,
    );
    const stores: ComposerStores = { chat: this.chat, navigation, auth: this.auth, credit };
    const loadUntilDone = async (): Promise<void> => {
      if (this.auth.getState().isAuthenticated && !(await load?.()))
        setTimeout(() => void loadUntilDone(), RETRY_MS);
    };
    const stopFollowing = follow?.(() => void loadUntilDone());
    const stopLoading = this.auth.subscribe((now, before) => {
      if (now.isAuthenticated !== before.isAuthenticated) void loadUntilDone();
    });
    const stopMessages = this.#followOpenChat(navigation);
    const composer = composerOf(stores);
    // On the page, the list of messages does this.
    const stopWatching = watchFailedMessages(composer);
    const agents = createStore(() => ({ agents: [] as unknown[] }) as AgentState);
    return {
      stores,
      composer,
      runs: createRuns(agents, createList(agents, this.auth, navigation), stores),
      stop() {
        stopMessages();
        stopFollowing?.();
        stopLoading();
        stopWatching();
      },
    };
  }

  #followOpenChat(navigation: ComposerStores['navigation']): () => void {
    let openId: number | undefined;
    const openMessages = () => {
      const { selectedConversationId: id, creatingNewChat } = navigation.getState();
      if (id === openId) return;
      openId = id;
      this.#openMessages(id, creatingNewChat, () => openId === id);
    };
    const unsubscribe = navigation.subscribe(openMessages);
    openMessages();
    return () => {
      openId = undefined;
      unsubscribe();
    };
  }

  /** Reads and watches a chat like the window that shows it. */
  #openMessages(id: number, isCreating: boolean, isOpen: () => boolean): void {
    const { getMessages, setMessages, setWatchedChatForStreamRecovery: watch } = this.chat.getState();
    if (isNewChat(id)) {
      watch(null);
      if (!isCreating) setMessages(id, []);
      return;
    }
    watch(id);
    const read = () =>
      getMessages(id).catch(() => {
        setTimeout(() => void (isOpen() && read()), RETRY_MS);
      });
    void read();
  }

  #followUser(): () => void {
    let owner: string | undefined;
    return this.auth.subscribe(({ authData }) => {
      const user = authData?.userId;
      if (user === owner) return;
      if (owner !== undefined) {
        this.account.stop();
        this.account = this.#openAccount();
      }
      owner = user;
    });
  }
}
