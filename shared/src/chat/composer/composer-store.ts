import { createStore, type StoreApi } from 'zustand/vanilla';
import type { AuthContextValue } from '@/core/auth';
import type { CreditState } from '@/credit/store';
import { draftKey } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatContextValue } from '@/conversation/chat-context';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import type { ChatMessageFile, ComposerQuote } from '@/conversation/types';
import { isBusyState } from '@/conversation/stream-state';
import { onceFor } from '@/platform/once-for';
import { createAttachmentStore, isUploading } from '../attachments/attachment-store';
import { isSlash } from '../references/slash';
import type { DraftStores } from './draft';
import { createLinkedItems } from './linked-items';
import { persistForUser } from './persist-for-user';
import { sendMessage } from './send-message';

export interface ComposerStores {
  chat: StoreApi<ChatContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  auth: StoreApi<AuthContextValue>;
  credit: StoreApi<CreditState>;
}
export interface SendOptions {
  /** Set for another screen's request: its companies. The composer's own attachments are then not sent. */
  promptQuotes?: ComposerQuote[];
  /** The uploaded pictures of another screen's request. */
  presetFiles?: ChatMessageFile[] | undefined;
  isNarrow?: boolean;
  /** Opens the page for renewing the membership. */
  onRenew?: () => void;
}
interface ComposerState {
  /** The chat of a first message is being created; until then no other chat can be created. */
  isCreating: boolean;
  offersAgents: boolean;
  /** An input method is composing a word. It is not part of the text yet, but can be sent. */
  isComposingWord: boolean;
  /** The membership, which may have been renewed, is reloaded before sending. */
  isRefreshingMembership: boolean;
}
/** The state of a user's composer, with the stores that it needs. */
export interface ComposerStore extends StoreApi<ComposerState>, ComposerStores, DraftStores {
  /** Aborted when the user signs out or another signs in. */
  ended: AbortSignal;
  /** Returns false if the message was refused: it is then in the text box again, or marked as failed in its chat. */
  sendComposerMessage(text: string, options?: SendOptions): Promise<boolean>;
  text(): string;
  setText(text: string): void;
  /** Puts a text that could not be sent into the box, unless the user has typed something else. */
  fillIfEmpty(text: string, promptQuotes?: readonly ComposerQuote[]): void;
  /** Removes the "/" that opened the library, unless the user typed more. */
  dropSlash(): void;
  canSend(): boolean;
  isBusy(chatId: number): boolean;
}

/**
 * Creates the state of a user's composer. It lives outside React: the first message moves the composer to another
 * place, and the user may leave the screen while a message is being sent.
 */
function createComposerStore(stores: ComposerStores): ComposerStore {
  const { chat, navigation, auth } = stores;
  const attachments = createAttachmentStore(() => ({
    userId: auth.getState().authData?.userId,
    chatId: navigation.getState().selectedConversationId,
  }));
  const getOpenChatKey = () => draftKey(navigation.getState().selectedConversation);
  const linkedItems = createLinkedItems(chat, getOpenChatKey());
  attachments.getState().openChat(getOpenChatKey());
  navigation.subscribe(() => {
    attachments.getState().openChat(getOpenChatKey());
    linkedItems.openChat(getOpenChatKey());
  });

  const { setChatInput } = navigation.getState();
  const text = () => navigation.getState().chatInput;
  const composer: ComposerStore = {
    ...createStore<ComposerState>(() => ({
      isCreating: false,
      offersAgents: false,
      isComposingWord: false,
      isRefreshingMembership: false,
    })),
    ...stores,
    attachments,
    linkedItems,
    ended: persistForUser({ chat, navigation, attachments, linkedItems }, auth),
    sendComposerMessage: (messageText, options) => sendMessage(composer, messageText, options),
    text,
    setText: (next) => setChatInput(next),
    fillIfEmpty(unsentText, promptQuotes = []) {
      if (text().trim() && text() !== unsentText) return;
      setChatInput(unsentText);
      if (promptQuotes.length)
        chat.getState().setComposerQuotes((quotes) => mergeComposerQuotes(quotes, promptQuotes));
    },
    dropSlash: () => setChatInput((typed) => (isSlash(typed) ? '' : typed)),
    canSend: () => text().trim() !== '' && !isUploading(attachments.getState()),
    isBusy: (chatId) => isBusyState(chat.getState().getSSEStreamState(chatId)),
  };
  return composer;
}

const composerFor = onceFor((_navigation: object, stores: ComposerStores) => createComposerStore(stores));

/** Returns the composer of a user; all screens share it. */
export const composerOf = (stores: ComposerStores): ComposerStore => composerFor(stores.navigation, stores);
