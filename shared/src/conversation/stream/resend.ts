import { showGlobalToast } from '@/design/theme';
import type { ChatSession } from '../chat-session';
import { asBeingSent, isUnsent } from '../messages/unsent-messages';
import type { ChatId, MessageId } from '../types';
import { STILL_ANSWERING } from './send-message';

/** Sends a failed message again, unless the service has received it after all. */
export async function resend(session: ChatSession, chatId: ChatId, messageId: MessageId): Promise<boolean> {
  const { account, messages, states, turns, loader, streams } = session;
  const failed = messages.find(chatId, messageId);
  if (!account || !failed?.failed) return false;
  // Sending would end the current answer, even if its connection has just broken.
  if (states.isBusy(chatId)) {
    showGlobalToast(STILL_ANSWERING, 'info');
    return false;
  }
  // If this fails, sending fails too and reports the error.
  await loader.tryRefresh(chatId, { hasTurnEnded: true });
  const message = messages.find(chatId, messageId);
  if (!message || !isUnsent(message) || states.isBusy(chatId)) return false;
  const { message: text, files, quotes, sentWith } = message;
  messages.change(chatId, (list) => [...list.filter((other) => other !== message), asBeingSent(message)]);
  turns.remove(chatId);
  void streams.startGlobalSSEStream({
    ...sentWith,
    ...account,
    chatId,
    message: text,
    waitingMessageId: String(messageId),
    ...(files?.length ? { files } : {}),
    ...(quotes?.length ? { quotes } : {}),
  });
  return true;
}
