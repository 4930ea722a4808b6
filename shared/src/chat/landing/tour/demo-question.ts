import { getEnvVar } from '@/core/settings';
import { showGlobalToast } from '@/design/theme';
import type { ChatMessage } from '@/conversation/types';
import { isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import type { ComposerStores } from '../../composer/composer-store';
import { createFirstChat, moveToChat } from '../../composer/create-chat';

const DEFAULT_REPLAY_MESSAGE_ID = '882';

interface DemoQuestion {
  text: string;
  /** Returns true while the tour is running in the chat where it started. */
  isTourRunning(): boolean;
  /** The question has been added to this chat. */
  onSent(chatId: number): void;
  /** The service refused the question. */
  onRefused(): void;
}

/**
 * Sends a question that the service answers with a recorded answer. Returns false if nothing was sent: after an error,
 * which the user sees, or because the tour has ended.
 */
export async function sendDemoQuestion(stores: ComposerStores, question: DemoQuestion): Promise<boolean> {
  const { text, isTourRunning, onSent, onRefused } = question;
  const { chat, navigation, auth } = stores;
  const replayMessageId = Number(
    getEnvVar('ONBOARDING_REPLAY_MESSAGE_ID')?.trim() || DEFAULT_REPLAY_MESSAGE_ID,
  );
  if (!(replayMessageId > 0 && Number.isFinite(replayMessageId))) {
    showGlobalToast('缺少引导回放配置，请设置 ONBOARDING_REPLAY_MESSAGE_ID', 'error');
    return false;
  }
  const { accessToken, userId } = auth.getState().authData ?? {};
  if (!accessToken) {
    showGlobalToast('请先登录后再完成引导', 'error');
    return false;
  }

  const {
    selectedConversation,
    selectedConversationId: openId,
    newChatNumber,
    ...actions
  } = navigation.getState();
  const { setCreatingNewChat, setChatInput } = actions;
  const message: ChatMessage = {
    id: `waiting-${Date.now()}`,
    type: 'USER',
    message: text,
    created_at: new Date().toISOString(),
    waiting: true,
    files: [],
  };
  let created: ChatConversation | null = null;
  if (isNewChat(openId)) {
    setCreatingNewChat(true);
    created = await createFirstChat(navigation);
    setCreatingNewChat(false);
    if (!created || !isTourRunning()) return false;
  }
  const chatId = created?.id ?? openId;
  setChatInput('');
  onSent(chatId);
  if (created) moveToChat(stores, created, selectedConversation, message, newChatNumber);
  else chat.getState().setMessages(chatId, (messages) => [...messages, message]);
  navigation.getState().onRefreshConversationLastMessage(chatId, text);
  chat.getState().startSSEStream({
    chatId,
    mode: 'replay',
    replayMessageId,
    accessToken,
    userId,
    waitingMessageId: String(message.id),
    onSettled(accepted) {
      if (!accepted) onRefused();
    },
  });
  return true;
}
