import { getEnvVar } from '@/core/settings';
import { showGlobalToast } from '@/design/theme';
import type { ChatMessage } from '@/conversation/types';
import { isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import type { ComposerStores } from '../../composer/composer-store';
import { createFirstChat, moveToChat } from '../../composer/create-chat';

const DEFAULT_REPLAY_MESSAGE_ID = '882';

interface Demonstration {
  text: string;
  /** Whether the tour still runs, in the chat where it began. */
  isWanted(): boolean;
  /** The chat has the question now. */
  onSent(chatId: number): void;
  /** The service does not answer it. */
  onRefused(): void;
}

/** Asks a question whose answer the service has at hand; false when nothing was sent, of which the user knows why. */
export async function demonstrate(stores: ComposerStores, show: Demonstration): Promise<boolean> {
  const { text, isWanted, onSent, onRefused } = show;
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

  const { selectedConversation, selectedConversationId: openId, ...shell } = navigation.getState();
  const { setCreatingNewChat, setChatInput } = shell;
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
    if (!created || !isWanted()) return false;
  }
  const chatId = created?.id ?? openId;
  setChatInput('');
  onSent(chatId);
  if (created) moveToChat(stores, created, selectedConversation, message);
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
