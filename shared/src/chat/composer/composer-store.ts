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
import type { ChatMessage, ChatMessageFile, ComposerQuote } from '@/conversation/types';
import { isBusyState } from '@/conversation/stream-state';
import { onceFor } from '@/platform/once-for';
import { createAttachmentStore, type AttachmentState } from '../attachments/attachment-store';
import type { ChatContextValue } from '@/conversation/chat-context';
import { isSlash } from '../references/slash';
import { createFirstChat, isInView, moveToChat } from './create-chat';
import {
  filesOf,
  forgetDraft,
  giveBackDraft,
  takeDraft,
  takeRefused,
  takeRequest,
  type Draft,
} from './draft';
import { createEnclosures } from './enclosures';
import { keepForUser } from './keep-for-user';
import { membershipOf } from './membership';
import { forgetSend, shouldSkipDuplicateSend } from './recent-sends';

export interface ComposerStores {
  chat: StoreApi<ChatContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  auth: StoreApi<AuthContextValue>;
  credit: StoreApi<CreditState>;
}
export interface SendOptions {
  /** Files of an automatic send, uploaded for it; otherwise everything that waits in the composer goes along. */
  presetFiles?: ChatMessageFile[] | undefined;
  /** What the request of another screen is about: then nothing that waits in the composer goes along. */
  about?: ComposerQuote[] | undefined;
  isNarrow?: boolean;
  /** Opens the page on which a membership is renewed. */
  onRenew?: () => void;
}
interface ComposerState {
  /** The first message waits for its chat; until then no other can begin one. */
  isCreating: boolean;
  offersAgents: boolean;
  /** An input method is writing a word, on many phones each one: it counts once it is sent or finished. */
  hasOpenWord: boolean;
}
export interface ComposerStore extends StoreApi<ComposerState> {
  attachments: StoreApi<AttachmentState>;
  /** False when the message was refused; nothing of it is lost. */
  sendComposerMessage(text: string, options?: SendOptions): Promise<boolean>;
  text(): string;
  setText(text: string): void;
  /** For a text that could not be sent by itself; what is being written goes first. */
  keepText(text: string, about?: readonly ComposerQuote[]): void;
  /** Takes out the "/" that opened the library, unless more has been written. */
  dropSlash(): void;
  canSend(): boolean;
  isBusy(chatId: number): boolean;
}

const STILL_CREATING = '上一个新对话还在创建，请稍候再发';
const EXPIRED = '您的会员已过期，请充值';
const EXPIRED_BUT_AGENTS = '您的会员已过期，但在智能体免费体验期间，可以继续使用智能体功能。';

/** A question that is edited again brings its files back beside those that wait: together they may be too many. */
function excessOf(attached: number): string | null {
  if (attached > CHAT_ATTACHMENT_LIMIT) return `最多只能选择${CHAT_ATTACHMENT_LIMIT}个附件`;
  const limit = referenceLimit();
  return getReferencedFiles().length > limit ? `单条消息最多引用 ${limit} 个文件` : null;
}

/**
 * What waits in the composer, and the way out of it. It lives as long as the user's stores and outside every
 * component: the first message moves the composer, and a screen may be left while a message is on its way.
 */
function createComposerStore(stores: ComposerStores): ComposerStore {
  const { chat, navigation, auth, credit } = stores;
  const store = createStore<ComposerState>(() => ({
    isCreating: false,
    offersAgents: false,
    hasOpenWord: false,
  }));
  const attachments = createAttachmentStore(() => ({
    userId: auth.getState().authData?.userId,
    chatId: navigation.getState().selectedConversationId,
  }));
  const openChatKey = () => draftKey(navigation.getState().selectedConversation);
  const enclosures = createEnclosures(chat, openChatKey());
  const showEnclosed = () => {
    attachments.getState().openChat(openChatKey());
    enclosures.show(openChatKey());
  };
  showEnclosed();
  navigation.subscribe(showEnclosed);
  const places = { chat, navigation, attachments, enclosures };
  keepForUser(places, auth);

  const { setChatInput } = navigation.getState();
  const text = () => navigation.getState().chatInput;
  const keepText = (kept: string, about: readonly ComposerQuote[] = []) => {
    if (text().trim() && text() !== kept) return;
    setChatInput(kept);
    if (about.length) chat.getState().setComposerQuotes((quotes) => mergeComposerQuotes(quotes, about));
  };
  const isUploading = () => {
    const { isAddingFiles, attachments: files } = attachments.getState();
    return isAddingFiles || files.some(({ uploadStatus }) => uploadStatus === 'uploading');
  };

  const isWaiting = () =>
    store.getState().isCreating && isNewChat(navigation.getState().selectedConversationId);

  const membershipNow = (isNarrow = false) =>
    membershipOf({
      hasExpired: credit.getState().account?.member_expired ?? false,
      isAgentChat: Boolean(navigation.getState().selectedConversation?.agent_id),
      isNarrow,
    });

  let isLooking = false;
  /** A membership that has ended may have been renewed on the phone. False when there is nothing to send any more. */
  async function lookAtMembership(what: string, { about }: SendOptions): Promise<boolean> {
    if (isLooking) return false;
    keepText(what, about);
    const [openId, typed] = [navigation.getState().selectedConversationId, text()];
    isLooking = true;
    await credit.getState().refreshCredit();
    isLooking = false;
    return navigation.getState().selectedConversationId === openId && text() === typed;
  }

  function isRefused({ presetFiles, about, isNarrow, onRenew }: SendOptions): boolean {
    if (!auth.getState().isAuthenticated) {
      openLoginGate();
      return true;
    }
    const membership = membershipNow(isNarrow);
    if (membership !== 'fine') {
      showGlobalToast(membership === 'renew' ? EXPIRED : EXPIRED_BUT_AGENTS, 'error');
      if (membership === 'renew') onRenew?.();
      else store.setState({ offersAgents: true });
      return true;
    }
    if (isUploading() && !presetFiles && !about) {
      showGlobalToast('附件上传中，请稍候', 'error');
      return true;
    }
    const tooMany = about ? null : excessOf(attachments.getState().attachments.length);
    if (tooMany) showGlobalToast(tooMany, 'error');
    else if (isWaiting()) showGlobalToast(STILL_CREATING, 'info');
    return tooMany !== null || isWaiting();
  }

  /** The first message makes its chat. Nothing when that failed: then all of it is back in the composer. */
  async function openChat(message: ChatMessage, draft: Draft): Promise<number | null> {
    const { setCreatingNewChat, saveSentText } = navigation.getState();
    enclosures.sent = draft;
    saveSentText(draft.text, draft.chat);
    store.setState({ isCreating: true });
    setCreatingNewChat(true);
    const created = await createFirstChat(navigation);
    if (created) {
      const staysBehind = text() === draft.beside;
      // What has been picked meanwhile goes on in the same box, like the text.
      if (isInView(navigation, draft.chat) && !staysBehind) {
        attachments.setState({ chat: draftKey(created) });
        enclosures.moveTo(draftKey(created));
      }
      moveToChat(stores, created, draft.chat, message, staysBehind);
    } else {
      chat
        .getState()
        .setMessages(draft.chat?.id ?? NEW_CHAT_ID, (messages) =>
          messages.filter(({ id }) => id !== message.id),
        );
      forgetSend(draft.text);
      giveBackDraft(places, draft);
    }
    enclosures.sent = null;
    saveSentText('', draft.chat);
    store.setState({ isCreating: false });
    setCreatingNewChat(false);
    return created?.id ?? null;
  }

  /** The message stands in its chat, marked as failed: it can be sent again from there, or changed here. */
  function takeBack(chatId: number, draft: Draft): void {
    forgetSend(draft.text);
    // Another text or another chat is in front of the user now; the message keeps its own files.
    const { selectedConversationId, selectedConversation } = navigation.getState();
    if (selectedConversationId !== chatId || text().trim() || hasOpenComposition()) return;
    // A first message was written before its chat was made.
    giveBackDraft(places, { ...draft, chat: selectedConversation });
  }

  async function sendComposerMessage(what: string, options: SendOptions = {}): Promise<boolean> {
    if (!what.trim()) return false;
    const { presetFiles, about } = options;
    const mayHaveRenewed = auth.getState().isAuthenticated && membershipNow() !== 'fine';
    if (mayHaveRenewed && !(await lookAtMembership(what, options))) return false;
    if (isRefused(options)) {
      keepText(what, about);
      return false;
    }
    if (!about?.length && shouldSkipDuplicateSend(what)) return true;
    const openId = navigation.getState().selectedConversationId;
    const draft = about
      ? takeRequest(places, what, about, presetFiles)
      : takeDraft(places, what, presetFiles);
    const files = filesOf(draft);
    const quotes = draft.quotes.length ? { quotes: draft.quotes } : {};
    const id = takeRefused(places, openId, { message: what, files, ...quotes }) ?? String(Date.now());
    const message: ChatMessage = {
      id,
      type: 'USER',
      message: what,
      created_at: new Date().toISOString(),
      waiting: true,
      files,
      ...quotes,
    };
    chat.getState().setMessages(openId, (messages) => [...messages, message]);
    const chatId = isNewChat(openId) ? await openChat(message, draft) : openId;
    if (chatId === null) return false;

    navigation.getState().onRefreshConversationLastMessage(chatId, what);
    const { accessToken = '', userId } = auth.getState().authData ?? {};
    return new Promise((resolve) => {
      chat.getState().startSSEStream({
        chatId,
        message: what,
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
          if (accepted) forgetDraft(draft);
          else takeBack(chatId, draft);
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
    keepText,
    dropSlash: () => setChatInput((typed) => (isSlash(typed) ? '' : typed)),
    canSend: () => text().trim() !== '' && !isUploading(),
    isBusy: (chatId: number) => isBusyState(chat.getState().getSSEStreamState(chatId)),
  });
}

const composerFor = onceFor((_navigation: object, stores: ComposerStores) => createComposerStore(stores));

/** The composer of one user; whatever screen shows it shows the same text and files. */
export const composerOf = (stores: ComposerStores): ComposerStore => composerFor(stores.navigation, stores);
