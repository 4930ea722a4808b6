import { FIND_MORE } from '@/conversation/company-prompts';
import { isBusyState } from '@/conversation/stream-state';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatId } from '@/conversation/types';
import { navigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Requests more companies in the chat that found these. */
export function useMoreCustomers(cardChatId: ChatId | null | undefined): () => void {
  const navigationStore = navigationContext.useStoreApi();
  const chat = ChatContext.useStoreApi();
  return () => {
    const { selectedConversationId: openId, setChatInput } = navigationStore.getState();
    const chatId = cardChatId ?? openId;
    // A message sent during an answer would cancel it.
    const mustWait = isBusyState(chat.getState().getSSEStreamState(Number(chatId)));
    const isInFront = navigation.getCurrentRoute().startsWith(NAVIGATION_ROUTES.CHAT);
    if (!isInFront || String(chatId) !== String(openId)) {
      chat.getState().enqueueComposerIntent({
        targetConversationId: chatId,
        presetChatInput: FIND_MORE,
        autoSend: !mustWait,
      });
      navigation.navigate(NAVIGATION_ROUTES.CHAT);
    } else if (mustWait) {
      setChatInput((typed) => (typed.trim() ? `${typed.trimEnd()}\n${FIND_MORE}` : FIND_MORE));
    } else emitCrossPlatformEvent('sendPrebuildPrompt', { prompt: FIND_MORE });
  };
}
