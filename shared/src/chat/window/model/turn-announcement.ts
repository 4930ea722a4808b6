import { markdownToPlainText } from '@/conversation/messages/plain-text';
import type { ChatMessage, ComposerInterrupt } from '@/conversation/types';
import { textOrEmpty } from '@/platform/read-value';

const MAX_LENGTH = 200;
const ENDINGS: Readonly<Record<string, string>> = {
  CANCELLED: '你停止生成了本次回答',
  ERROR: '内容生成失败，请重试',
  VIOLATION: '内容违规，请检查您输入的图像或文本',
};

/** Returns the text that screen readers announce at the end of a turn. */
export function getTurnAnnouncement(
  answer: ChatMessage | undefined,
  question: ComposerInterrupt | null,
): string {
  if (question) return `需要你回答：${textOrEmpty(question.payload.message)}`;
  if (!answer || answer.type === 'USER') return '';
  const prose = textOrEmpty(answer.message).replace(/^\s*\|.*$/gm, '');
  const text = markdownToPlainText(prose)
    .replace(/<[^>]*>|\s+/g, ' ')
    .trim();
  const opening = text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}…` : text;
  return ENDINGS[answer.type] ?? `回答完成：${opening}`;
}
