import { isMessageNotificationEnabled } from '@/core/notifications/message-preference';
import { emitCrossPlatformEvent } from '@/platform/events';
import { showBrowserNotification } from '@/platform/notifications';
import { isWebAndDesktop } from '@/platform/platform';
import type { ChatId, ChatMessage } from '../../types';
import { chatTitles } from './chat-titles';

const MAX_LENGTH = 120;

export function truncateNotificationBody(text: string, maxLength = MAX_LENGTH): string {
  const line = text.replace(/\s+/g, ' ').trim();
  return line.length > maxLength ? `${line.slice(0, maxLength)}…` : line;
}

/** The system shows plain text: headings, quotes, bold and code lose their marks. */
const withoutMarks = (markdown: string): string =>
  markdown.replace(/^[ \t]*(?:#{1,6}|>)[ \t]+/gm, '').replace(/(\*\*|`)(?=\S)(.+?)\1/g, '$2');

/** Tells the user, who is looking elsewhere, that an answer is complete. */
export async function notifyChatComplete(
  chatId: ChatId,
  messages: ChatMessage[],
  title: string | null,
): Promise<void> {
  try {
    if (!isWebAndDesktop() || !(await isMessageNotificationEnabled())) return;
    const last = messages.findLast((message) => message.message?.trim())?.message;
    await showBrowserNotification({
      title: chatTitles.resolve(chatId, title),
      body: last ? truncateNotificationBody(withoutMarks(last)) : '对话已完成',
      tag: `chat-${chatId}`,
      onlyWhenHidden: true,
      onClick: () => emitCrossPlatformEvent('chat:openConversation', { chatId: Number(chatId) }),
    });
  } catch (error) {
    console.error('[SSE] Failed to show chat completion notification:', error);
  }
}
