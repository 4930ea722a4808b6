import { toUserMessage } from '@/core/errors';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import type { ChatContextValue } from '@/conversation/chat-context';
import type { ChatMessage, MessageId } from '@/conversation/types';
import { composerOf, type ComposerStores } from '../../../composer/composer-store';
import { mergeReferences } from '../../../composer/enclosures';
import type { ChatView } from '../../chat-view';
import { filesOf, referencedFilesToComposerPayloads } from '../files/references';
import { listOf, textOf } from '@/platform/text-of';
import { attachAgain, dropFormerQuestion } from './bring-back';
import { deleteMessages, sendFeedback, type Feedback } from './message-api';
import { putBack, withoutMessages } from './removed-messages';
import { isKnownToService } from '../picking/known-to-service';

/** What the actions of a message work on. */
export interface ActionScope {
  message: ChatMessage;
  view: ChatView;
  chat: ChatContextValue;
}
const chatIdOf = ({ message, view }: ActionScope): number => message.chat_id ?? view.chatId;
const same = (one: MessageId | null, other: MessageId): boolean => String(one) === String(other);

/** Said many times a day, over the title of the chat. */
const COPIED_NOTICE_MS = 2000;

/** The text as it is stored, with its formatted form for mail and text programs. */
export const copyMessageText = ({ type, message }: ChatMessage): Promise<void> =>
  copyText(textOf(message), type === 'SYSTEM');

export async function copyText(text: string, isFormatted = false): Promise<void> {
  if (!text) {
    showGlobalToast('无可复制内容', 'error');
    return;
  }
  const html = isFormatted ? formatted(text) : '';
  const isCopied = await copyTextCrossPlatform(text, html).catch((error: unknown) => {
    console.error('Failed to copy text', error);
    return false;
  });
  if (isCopied) showGlobalToast('已复制到剪贴板', 'success', COPIED_NOTICE_MS);
  else showGlobalToast('复制失败', 'error');
}

async function formatted(markdown: string): Promise<string> {
  try {
    return (await import('@/design/markdown/formatted-html')).formattedHtml(markdown);
  } catch (error) {
    console.error('Failed to format text for the clipboard', error);
    return '';
  }
}

/** The question itself, or the one that led to this answer. */
function findQuestion(scope: ActionScope): ChatMessage | undefined {
  const { message, chat } = scope;
  if (message.type === 'USER') return message;
  const messages = chat.getMessagesFromMemory(chatIdOf(scope));
  const at = messages.findIndex(({ id }) => same(id, message.id));
  return messages.slice(0, Math.max(at, 0)).findLast((earlier) => earlier.type === 'USER' && earlier.message);
}

/** Puts the question back into the composer with all that went along; nothing is sent. */
export function reEditQuestion(scope: ActionScope, composers: ComposerStores | null): void {
  const question = findQuestion(scope);
  if (!question?.message || !composers) return;
  const chatId = question.chat_id ?? scope.view.chatId;
  const box = { ...composers, attachments: composerOf(composers).attachments };
  const named = referencedFilesToComposerPayloads(filesOf(question.files));
  scope.chat.enqueueComposerIntent({
    quotes: [...listOf(question.quotes)],
    targetConversationId: chatId,
    forceNewChat: false,
    presetChatInput: question.message,
    presetFileReferences: mergeReferences(named, dropFormerQuestion(box, named)),
  });
  attachAgain(box, question, String(chatId));
}

/** True when the service has taken the verdict; only then does the message show it. */
export async function giveFeedback({ message, view }: ActionScope, feedback: Feedback): Promise<boolean> {
  const result = await sendFeedback(message.id, feedback);
  if (result.status !== 200) {
    if (feedback.type === 'DISLIKE') showGlobalErrorNotice(result, { fallback: '提交失败' });
    return false;
  }
  view.onSetMessages?.((messages) =>
    messages.map((other) =>
      same(other.id, message.id) ? { ...other, feedback_type: feedback.type } : other,
    ),
  );
  return true;
}

/** An answer that is being written is deleted neither by itself nor with its question. */
function isBeingAnswered(scope: ActionScope, ids: ReadonlySet<string>): boolean {
  const { chat } = scope;
  const chatId = chatIdOf(scope);
  const { isGenerating, isReconnecting, currentMid } = chat.getSSEStreamState(chatId);
  if (!isGenerating && !isReconnecting) return false;
  const newest = chat.getMessagesFromMemory(chatId).at(-1);
  return [currentMid, newest?.id].some((id) => ids.has(String(id)));
}

/** Takes a question and its answer out at once, and puts them back when the service refuses. */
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
  let before: ChatMessage[] = [];
  view.onSetMessages((messages) => {
    before = messages;
    return withoutMessages(messages, ids);
  });
  const known = removed.filter(isKnownToService).map(({ id }) => String(id));
  const result = known.length ? await deleteMessages(chatId, known) : undefined;
  if (result?.error === undefined) {
    chat.saveToStorage(chatId);
    return;
  }
  console.error('Failed to delete message', result.error);
  view.onSetMessages((messages) => putBack(messages, before, ids));
  const { message: reason, silent } = toUserMessage(result, { fallback: '请稍后重试' });
  if (!silent) showGlobalToast(`删除失败：${reason}`, 'error');
}
