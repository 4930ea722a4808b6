import { createStore, type StoreApi } from 'zustand/vanilla';
import type { AuthContextValue } from '@/core/auth';
import type { CreditState } from '@/credit/store';
import { hasOpenComposition } from '@/design/controls/input/composition';
import { showGlobalToast } from '@/design/theme';
import { CHAT_ATTACHMENT_LIMIT } from '@/design/values/attachment-limit';
import { openLoginGate } from '@/routing/login-gate';
import { draftKey } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { isNewChat, NEW_CHAT_ID } from '@/navigation/new-chat';
import { referenceLimit } from '@/conversation/library/file-reference';
import { getReferencedFiles } from '@/conversation/library/file-reference-draft';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import { asBeingSent } from '@/conversation/messages/unsent-messages';
import type { ChatMessage, ChatMessageFile, ComposerQuote } from '@/conversation/types';
import { isBusyState } from '@/conversation/stream-state';
import { onceFor } from '@/platform/once-for';
import { createAttachmentStore, type AttachmentState } from '../attachments/attachment-store';
import type { ChatContextValue } from '@/conversation/chat-context';
import { isSlash } from '../references/slash';
import { createFirstChat, moveToChat } from './create-chat';
import {
  getDraftFiles,
  moveDraft,
  releaseDraft,
  restoreDraft,
  takeDraft,
  removeFailedCopy,
  takeRequest,
} from './draft';
import { createLinkedItems, type Draft } from './linked-items';
import { persistForUser } from './persist-for-user';
import { membershipOf } from './membership';
import { forgetSend, shouldSkipDuplicateSend } from './recent-sends';

export interface ComposerStores {
  chat: StoreApi<ChatContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  auth: StoreApi<AuthContextValue>;
  credit: StoreApi<CreditState>;
}
export interface SendOptions {
  /** Uploaded files of an automatic request. If omitted, all attachments of the composer are sent. */
  presetFiles?: ChatMessageFile[] | undefined;
  /** The companies of another screen's request. The composer's own attachments are then not sent. */
  promptQuotes?: ComposerQuote[] | undefined;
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
}
export interface ComposerStore extends StoreApi<ComposerState> {
  attachments: StoreApi<AttachmentState>;
  /** Returns false if the message was refused; its text and attachments are then restored. */
  sendComposerMessage(text: string, options?: SendOptions): Promise<boolean>;
  text(): string;
  setText(text: string): void;
  /** Puts a text that could not be sent automatically into the box, unless the user has typed something else. */
  fillIfEmpty(text: string, promptQuotes?: readonly ComposerQuote[]): void;
  /** Removes the "/" that opened the library, unless the user typed more. */
  dropSlash(): void;
  canSend(): boolean;
  isBusy(chatId: number): boolean;
}

const STILL_CREATING = '上一个新对话还在创建，请稍候再发';
const EXPIRED = '您的会员已过期，请充值';
const EXPIRED_BUT_AGENTS = '您的会员已过期，但在智能体免费体验期间，可以继续使用智能体功能。';

/**
 * Returns an error text if there are too many files. Editing a sent question adds its files to those already
 * attached.
 */
function getLimitError(attached: number): string | null {
  if (attached > CHAT_ATTACHMENT_LIMIT) return `最多只能选择${CHAT_ATTACHMENT_LIMIT}个附件`;
  const limit = referenceLimit();
  return getReferencedFiles().length > limit ? `单条消息最多引用 ${limit} 个文件` : null;
}

/**
 * Creates the state of a user's composer and the function that sends it. It lives outside React: the first
 * message moves the composer to another place, and the user may leave the screen while a message is being
 * sent.
 */
function createComposerStore(stores: ComposerStores): ComposerStore {
  const { chat, navigation, auth, credit } = stores;
  const store = createStore<ComposerState>(() => ({
    isCreating: false,
    offersAgents: false,
    isComposingWord: false,
  }));
  const attachments = createAttachmentStore(() => ({
    userId: auth.getState().authData?.userId,
    chatId: navigation.getState().selectedConversationId,
  }));
  const getOpenChatKey = () => draftKey(navigation.getState().selectedConversation);
  const linkedItems = createLinkedItems(chat, getOpenChatKey());
  const followOpenChat = () => {
    attachments.getState().openChat(getOpenChatKey());
    linkedItems.openChat(getOpenChatKey());
  };
  followOpenChat();
  navigation.subscribe(followOpenChat);
  const draftStores = { chat, navigation, attachments, linkedItems };
  persistForUser(draftStores, auth);

  const { setChatInput } = navigation.getState();
  const text = () => navigation.getState().chatInput;
  const fillIfEmpty = (unsentText: string, promptQuotes: readonly ComposerQuote[] = []) => {
    if (text().trim() && text() !== unsentText) return;
    setChatInput(unsentText);
    if (promptQuotes.length)
      chat.getState().setComposerQuotes((quotes) => mergeComposerQuotes(quotes, promptQuotes));
  };
  const isUploading = () => {
    const { isAddingFiles, attachments: files } = attachments.getState();
    return isAddingFiles || files.some(({ uploadStatus }) => uploadStatus === 'uploading');
  };

  const isCreatingOpenChat = () =>
    store.getState().isCreating && isNewChat(navigation.getState().selectedConversationId);

  const getMembership = (isNarrow = false) =>
    membershipOf({
      hasExpired: credit.getState().account?.member_expired ?? false,
      isAgentChat: Boolean(navigation.getState().selectedConversation?.agent_id),
      isNarrow,
    });

  let isRefreshing = false;
  /**
   * Reloads the membership, which may have been renewed on another device. Returns false if the text or the
   * chat changed meanwhile.
   */
  async function refreshMembership(messageText: string, { promptQuotes }: SendOptions): Promise<boolean> {
    if (isRefreshing) return false;
    fillIfEmpty(messageText, promptQuotes);
    const [openId, typed] = [navigation.getState().selectedConversationId, text()];
    isRefreshing = true;
    await credit.getState().refreshCredit();
    isRefreshing = false;
    return navigation.getState().selectedConversationId === openId && text() === typed;
  }

  function isSendBlocked({ presetFiles, promptQuotes, isNarrow, onRenew }: SendOptions): boolean {
    if (!auth.getState().isAuthenticated) {
      openLoginGate();
      return true;
    }
    const membership = getMembership(isNarrow);
    if (membership !== 'fine') {
      showGlobalToast(membership === 'renew' ? EXPIRED : EXPIRED_BUT_AGENTS, 'error');
      if (membership === 'renew') onRenew?.();
      else store.setState({ offersAgents: true });
      return true;
    }
    if (isUploading() && !presetFiles && !promptQuotes) {
      showGlobalToast('附件上传中，请稍候', 'error');
      return true;
    }
    const tooMany = promptQuotes ? null : getLimitError(attachments.getState().attachments.length);
    if (tooMany) {
      showGlobalToast(tooMany, 'error');
      return true;
    }
    if (isCreatingOpenChat()) {
      showGlobalToast(STILL_CREATING, 'info');
      return true;
    }
    return false;
  }

  /** While the chat of a first message is being created, the device keeps the draft, so that a restart restores it. */
  function setCreating(isCreating: boolean, draft: Draft): void {
    const { setCreatingNewChat, saveSentText } = navigation.getState();
    linkedItems.pendingDraft = isCreating ? draft : null;
    saveSentText(isCreating ? draft.text : '', draft.chat);
    store.setState({ isCreating });
    setCreatingNewChat(isCreating);
  }

  /** Creates the chat of a first message. Returns null if that failed; the draft is then restored. */
  async function createChatFor(message: ChatMessage, draft: Draft): Promise<number | null> {
    setCreating(true, draft);
    const { newChatNumber } = navigation.getState();
    const removeMessage = () =>
      chat
        .getState()
        .setMessages(draft.chat?.id ?? NEW_CHAT_ID, (messages) =>
          messages.filter(({ id }) => id !== message.id),
        );
    let hasSignedOut = false;
    const stopWatching = [
      auth.subscribe(({ authData }) => void (hasSignedOut ||= !authData)),
      // The user has opened another new chat, which has the same id.
      navigation.subscribe((now, before) => {
        if (now.newChatNumber !== before.newChatNumber) removeMessage();
      }),
    ];
    const created = await createFirstChat(navigation);
    for (const stop of stopWatching) stop();
    // The text waits on the device until the user signs in again, perhaps already in another text box.
    if (hasSignedOut) return null;
    if (created) {
      // True for another screen's request, which has nothing to do with the text in the box.
      const leavesText = text() === draft.otherText;
      // Text and files added meanwhile move to the new chat.
      if (moveToChat(stores, created, draft.chat, message, newChatNumber) && !leavesText)
        moveDraft(draftStores, draft.chat, created);
    } else {
      removeMessage();
      forgetSend(draft.text);
      restoreDraft(draftStores, draft);
    }
    setCreating(false, draft);
    return created?.id ?? null;
  }

  /** The message stays in its chat, marked as failed. The draft is also restored here, so that it can be changed. */
  function restoreFailedDraft(chatId: number, draft: Draft): void {
    forgetSend(draft.text);
    // Only if the user is still in this chat and has typed nothing; the failed message keeps its own files.
    const { selectedConversationId, selectedConversation } = navigation.getState();
    if (selectedConversationId !== chatId || text().trim() || hasOpenComposition()) return;
    // A first message was written before its chat existed.
    restoreDraft(draftStores, { ...draft, chat: selectedConversation });
  }

  async function sendComposerMessage(messageText: string, options: SendOptions = {}): Promise<boolean> {
    if (!messageText.trim()) return false;
    const { presetFiles, promptQuotes } = options;
    const mayHaveRenewed = auth.getState().isAuthenticated && getMembership() !== 'fine';
    if (mayHaveRenewed && !(await refreshMembership(messageText, options))) return false;
    if (isSendBlocked(options)) {
      fillIfEmpty(messageText, promptQuotes);
      return false;
    }
    if (!promptQuotes?.length && shouldSkipDuplicateSend(messageText)) return true;
    const openId = navigation.getState().selectedConversationId;
    const draft = promptQuotes
      ? takeRequest(draftStores, messageText, promptQuotes, presetFiles)
      : takeDraft(draftStores, messageText, presetFiles);
    const files = getDraftFiles(draft);
    const quotes = draft.quotes.length ? { quotes: draft.quotes } : {};
    const failedCopy = removeFailedCopy(draftStores, openId, { message: messageText, files, ...quotes });
    const id = String(failedCopy?.id ?? Date.now());
    const message = asBeingSent({ ...failedCopy, id, type: 'USER', message: messageText, files, ...quotes });
    chat.getState().setMessages(openId, (messages) => [...messages, message]);
    const chatId = isNewChat(openId) ? await createChatFor(message, draft) : openId;
    if (chatId === null) return false;

    navigation.getState().onRefreshConversationLastMessage(chatId, messageText);
    const { accessToken = '', userId } = auth.getState().authData ?? {};
    return new Promise((resolve) => {
      chat.getState().startSSEStream({
        chatId,
        message: messageText,
        accessToken,
        userId,
        isResume: false,
        waitingMessageId: id,
        opensChat: isNewChat(openId),
        files,
        is_tendata_enabled: true,
        is_hunter_enabled: true,
        ...quotes,
        onSettled(accepted) {
          if (accepted) releaseDraft(draft);
          else restoreFailedDraft(chatId, draft);
          resolve(accepted);
        },
      });
    });
  }

  return Object.assign(store, {
    attachments,
    sendComposerMessage,
    text,
    setText: (next: string) => setChatInput(next),
    fillIfEmpty,
    dropSlash: () => setChatInput((typed) => (isSlash(typed) ? '' : typed)),
    canSend: () => text().trim() !== '' && !isUploading(),
    isBusy: (chatId: number) => isBusyState(chat.getState().getSSEStreamState(chatId)),
  });
}

const composerFor = onceFor((_navigation: object, stores: ComposerStores) => createComposerStore(stores));

/** Returns the composer of a user; all screens share it. */
export const composerOf = (stores: ComposerStores): ComposerStore => composerFor(stores.navigation, stores);
