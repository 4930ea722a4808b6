import { toUserMessage } from '@/core/errors';
import { WriteQueue } from '@/core/session/write-queue';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import type { ChatContextValue } from '@/conversation/chat-context';
import { sameId } from '@/conversation/messages/chat-id';
import { isBusyState } from '@/conversation/stream-state';
import type { ChatMessage } from '@/conversation/types';
import type { ChatView } from '../../chat-view';
import { deleteMessages, sendFeedback, type Feedback } from './message-api';
import { restoreMessages, withoutMessages } from './removed-messages';
import { isStoredByService } from '../selection/is-stored-by-service';

/** The message and the stores that an action needs. */
export interface ActionScope {
  message: ChatMessage;
  view: ChatView;
  chat: ChatContextValue;
}
export const chatIdOf = ({ message, view }: ActionScope): number => message.chat_id ?? view.chatId;

/** Send the feedback on each message in order, so that the last one wins. */
const feedbackQueues = new Map<string, WriteQueue>();

/** Returns true if the service has accepted the feedback; only then does the message show it. */
export async function giveFeedback({ message, view }: ActionScope, feedback: Feedback): Promise<boolean> {
  const id = String(message.id);
  const queue = feedbackQueues.get(id) ?? new WriteQueue();
  feedbackQueues.set(id, queue);
  const result = await queue.run(() => sendFeedback(message.id, feedback));
  if (result.status !== 200) {
    // A like that failed only leaves its button unpressed.
    if (feedback.type === 'DISLIKE') showGlobalErrorNotice(result, { fallback: '提交失败' });
    return false;
  }
  view.onSetMessages?.((messages) =>
    messages.map((other) =>
      sameId(other.id, message.id) ? { ...other, feedback_type: feedback.type } : other,
    ),
  );
  return true;
}

/** An answer that is still streaming cannot be deleted, neither alone nor with its question. */
function isBeingAnswered(scope: ActionScope, ids: ReadonlySet<string>): boolean {
  const { chat } = scope;
  const chatId = chatIdOf(scope);
  const streamState = chat.getSSEStreamState(chatId);
  if (!isBusyState(streamState)) return false;
  const newest = chat.getMessagesFromMemory(chatId).at(-1);
  return [streamState.currentMid, newest?.id].some((id) => ids.has(String(id)));
}

/** Deletes a question and its answer. Removes them at once and restores them if the service refuses. */
export async function deleteWithPartner(scope: ActionScope): Promise<void> {
  const { message, view, chat } = scope;
  const chatId = chatIdOf(scope);
  const partner = view.findPartner(message.id, message.type);
  const removed = partner ? [message, partner] : [message];
  const ids = new Set(removed.map(({ id }) => String(id)));
  if (!view.onSetMessages) return;
  if (isBeingAnswered(scope, ids)) {
    showGlobalToast('回答生成中，请结束后再删除', 'info');
    return;
  }
  let previousMessages: ChatMessage[] = [];
  view.onSetMessages((messages) => {
    previousMessages = messages;
    return withoutMessages(messages, ids);
  });
  const storedIds = removed.filter(isStoredByService).map(({ id }) => String(id));
  const result = storedIds.length ? await deleteMessages(chatId, storedIds) : undefined;
  if (result?.error === undefined) {
    // Messages that were read from the service meanwhile still contained them.
    view.onSetMessages((messages) => withoutMessages(messages, ids));
    chat.saveToStorage(chatId);
    return;
  }
  console.error('Failed to delete message', result.error);
  view.onSetMessages((messages) => restoreMessages(messages, previousMessages, ids));
  const { message: reason, silent } = toUserMessage(result, { fallback: '请稍后重试' });
  if (!silent) showGlobalToast(`删除失败：${reason}`, 'error');
}
