import { isMessageNotificationEnabled } from '@/core/notifications/message-preference';
import { emitCrossPlatformEvent } from '@/platform/events';
import { showBrowserNotification } from '@/platform/notifications';
import { isWebAndDesktop } from '@/platform/platform';
import { findComposerInterrupt } from '../interrupts';
import type { ChatId, ChatMessage } from '../types';
import { markdownToPlainText } from '../messages/plain-text';
import { resolveChatNotificationTitle } from '@/navigation/chat-titles';

const MAX_LENGTH = 120;

function truncateNotificationBody(text: string, maxLength = MAX_LENGTH): string {
  const line = text.replace(/\s+/g, ' ').trim();
  return line.length > maxLength ? `${line.slice(0, maxLength)}…` : line;
}

/** System notifications cannot render Markdown, and quote marks would appear within the single line. */
const plain = (answer: string): string =>
  markdownToPlainText(answer.replace(/^[ \t]*>[ \t]?/gm, '')) || answer;

/** Returns the question that the assistant is waiting for, if any. */
function getOpenQuestionText(messages: readonly ChatMessage[]): string | undefined {
  const interrupt = findComposerInterrupt(messages)?.payload;
  const text = interrupt?.message?.trim() || interrupt?.questions?.[0]?.question;
  return interrupt && (text ? `等你回答：${text}` : '有一个问题等你回答');
}

/** Notifies the user, if the window is hidden, that an answer is complete or needs their input. */
export async function maybeNotifyChatComplete(
  chatId: ChatId,
  messages: ChatMessage[],
  title: string | null,
): Promise<void> {
  try {
    if (!isWebAndDesktop() || !(await isMessageNotificationEnabled())) return;
    const last =
      getOpenQuestionText(messages) ?? messages.findLast((message) => message.message?.trim())?.message;
    await showBrowserNotification({
      title: resolveChatNotificationTitle(chatId, title),
      body: last ? truncateNotificationBody(plain(last)) : '对话已完成',
      tag: `chat-${chatId}`,
      onlyWhenHidden: true,
      onClick: () => emitCrossPlatformEvent('chat:openConversation', { chatId: Number(chatId) }),
    });
  } catch (error) {
    console.error('[SSE] Failed to show chat completion notification:', error);
  }
}
