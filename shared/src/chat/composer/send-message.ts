import { getGlobalAuthTokenStorage } from '@/core/session';
import { currentSession } from '@/core/session/current-session';
import { hasOpenComposition } from '@/design/controls/input/composition';
import { isNewChat, NEW_CHAT_ID } from '@/navigation/new-chat';
import { asBeingSent } from '@/conversation/messages/unsent-messages';
import type { ChatMessage } from '@/conversation/types';
import type { ComposerStore, SendOptions } from './composer-store';
import { createFirstChat, moveToChat } from './create-chat';
import {
  getDraftFiles,
  moveDraft,
  releaseDraft,
  removeFailedCopy,
  restoreDraft,
  takeDraft,
  takeRequest,
} from './draft';
import type { Draft } from './linked-items';
import { forgetSend, rememberSend, sendKeyOf, shouldSkipDuplicateSend } from './recent-sends';
import { hasExpiredMembership, isSendBlocked, refreshMembership } from './send-checks';

/** While the chat of a first message is being created, the device keeps the draft, so that a restart restores it. */
function setCreating(composer: ComposerStore, isCreating: boolean, draft: Draft): void {
  const { setCreatingNewChat, saveSentText } = composer.navigation.getState();
  composer.linkedItems.pendingDraft = isCreating ? draft : null;
  saveSentText(isCreating ? draft.text : '', draft.chat);
  composer.setState({ isCreating });
  setCreatingNewChat(isCreating);
}

/** Creates the chat of a first message. Returns null if that failed; the draft is then restored. */
async function createChatFor(
  composer: ComposerStore,
  message: ChatMessage,
  draft: Draft,
): Promise<number | null> {
  const { chat, navigation, auth } = composer;
  const session = currentSession();
  const userId = auth.getState().authData?.userId;
  setCreating(composer, true, draft);
  const { newChatNumber } = navigation.getState();
  const removeMessage = () =>
    chat
      .getState()
      .setMessages(draft.chat?.id ?? NEW_CHAT_ID, (messages) =>
        messages.filter(({ id }) => id !== message.id),
      );
  // Another new chat that the user opens has the same id.
  const stopWatching = navigation.subscribe((now, before) => {
    if (now.newChatNumber !== before.newChatNumber) removeMessage();
  });
  const created = await createFirstChat(navigation);
  stopWatching();
  // The user has signed out, unless that failed. Until the next sign-in, the device keeps the draft, which `setCreating` has stored.
  if (session.hasEnded && (await getGlobalAuthTokenStorage().getAllAuthData())?.userId !== userId)
    return null;
  if (created) {
    // True for another screen's request, which has nothing to do with the text in the box.
    const leavesText = composer.text() === draft.otherText;
    // Text and files added meanwhile move to the new chat.
    if (moveToChat(composer, created, draft.chat, message, newChatNumber) && !leavesText)
      moveDraft(composer, draft.chat, created);
  } else {
    removeMessage();
    restoreDraft(composer, draft);
  }
  setCreating(composer, false, draft);
  return created?.id ?? null;
}

/** The message stays in its chat, marked as failed. The draft is also restored here, so that it can be changed. */
function restoreFailedDraft(composer: ComposerStore, chatId: number, draft: Draft): void {
  // Only if the user is still in this chat and has typed nothing; the failed message keeps its own files.
  const { selectedConversationId, selectedConversation } = composer.navigation.getState();
  if (selectedConversationId !== chatId || composer.text().trim() || hasOpenComposition()) return;
  // A first message was written before its chat existed.
  restoreDraft(composer, { ...draft, chat: selectedConversation });
}

/** Sends a message in the open chat. Returns false if it was refused: the user can then send it again. */
export async function sendMessage(
  composer: ComposerStore,
  messageText: string,
  options: SendOptions = {},
): Promise<boolean> {
  const { chat, navigation, auth } = composer;
  if (!messageText.trim()) return false;
  const { presetFiles, promptQuotes } = options;
  const sendKey = sendKeyOf(messageText, promptQuotes);
  if (shouldSkipDuplicateSend(sendKey)) return true;
  if (hasExpiredMembership(composer) && !(await refreshMembership(composer, messageText, options)))
    return false;
  if (isSendBlocked(composer, options)) {
    composer.fillIfEmpty(messageText, promptQuotes);
    return false;
  }
  rememberSend(sendKey);
  const openId = navigation.getState().selectedConversationId;
  const draft = promptQuotes
    ? takeRequest(composer, messageText, promptQuotes, presetFiles)
    : takeDraft(composer, messageText);
  const files = getDraftFiles(draft);
  const quotes = draft.quotes.length ? { quotes: draft.quotes } : {};
  const failedCopy = removeFailedCopy(composer, openId, { message: messageText, files, ...quotes });
  const id = String(failedCopy?.id ?? Date.now());
  const message = asBeingSent({ ...failedCopy, id, type: 'USER', message: messageText, files, ...quotes });
  chat.getState().setMessages(openId, (messages) => [...messages, message]);
  const chatId = isNewChat(openId) ? await createChatFor(composer, message, draft) : openId;
  if (chatId === null) {
    forgetSend(sendKey);
    return false;
  }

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
        else {
          forgetSend(sendKey);
          restoreFailedDraft(composer, chatId, draft);
        }
        resolve(accepted);
      },
    });
  });
}
