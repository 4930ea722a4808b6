import { useEffect, useRef } from 'react';
import { announce } from '@/platform/announce';
import type { ComposerInterrupt } from '@/conversation/types';
import { markdownToPlainText } from '@/conversation/messages/plain-text';
import { textOf } from '@/platform/text-of';
import type { MessageFeed } from './message-feed';

const SPOKEN_LENGTH = 200;
const ENDINGS: Readonly<Record<string, string>> = {
  CANCELLED: '你停止生成了本次回答',
  ERROR: '内容生成失败，请重试',
  VIOLATION: '内容违规，请检查您输入的图像或文本',
};

function newsOf(feed: MessageFeed, question: ComposerInterrupt | null): string {
  if (question) return `需要你回答：${textOf(question.payload.message)}`;
  const answer = feed.read().at(-1);
  if (!answer || answer.type === 'USER') return '';
  const prose = textOf(answer.message).replace(/^\s*\|.*$/gm, '');
  const text = markdownToPlainText(prose)
    .replace(/<[^>]*>|\s+/g, ' ')
    .trim();
  const opening = text.length > SPOKEN_LENGTH ? `${text.slice(0, SPOKEN_LENGTH)}…` : text;
  return ENDINGS[answer.type] ?? `回答完成：${opening}`;
}

/** Tells screen readers how a turn has ended; read out word by word, an arriving answer could not be followed. */
export function useAnswerNews(
  chatId: number,
  feed: MessageFeed,
  isGenerating: boolean,
  question: ComposerInterrupt | null,
): void {
  const before = useRef({ chatId, isGenerating });
  const said = useRef('');
  useEffect(() => {
    // Signing out ends the turn too, but whoever sits here next is not to hear of it.
    const leave = () => {
      before.current.isGenerating = false;
    };
    window.addEventListener('UzoLogout', leave);
    return () => window.removeEventListener('UzoLogout', leave);
  }, []);
  useEffect(() => {
    const hasEnded = before.current.chatId === chatId && before.current.isGenerating && !isGenerating;
    before.current = { chatId, isGenerating };
    if (!hasEnded) return;
    const news = newsOf(feed, question);
    // A turn may seem to go on for a moment after it was stopped.
    const key = `${feed.read().at(-1)?.id} ${news}`;
    if (news && key !== said.current) announce(news);
    said.current = key;
  }, [chatId, feed, isGenerating, question]);
}
