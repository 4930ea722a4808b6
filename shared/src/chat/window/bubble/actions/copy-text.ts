import type { ChatMessage } from '@/conversation/types';
import { showGlobalToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import { textOrEmpty } from '@/platform/read-value';

/** Short, because users copy often and the toast covers the chat's title. */
const COPIED_NOTICE_MS = 2000;

/** Copies a message's text; that of an answer (type "SYSTEM") also formatted, for mail and text programs. */
export const copyMessageText = ({ type, message }: ChatMessage): Promise<void> =>
  copyText(textOrEmpty(message), type === 'SYSTEM');

export async function copyText(text: string, isFormatted = false): Promise<void> {
  if (!text) {
    showGlobalToast('无可复制内容', 'error');
    return;
  }
  // Not awaited: Safari only allows copying directly in a click handler.
  const html = isFormatted ? toFormattedHtml(text) : '';
  const isCopied = await copyTextCrossPlatform(text, html).catch((error: unknown) => {
    console.error('Failed to copy text', error);
    return false;
  });
  if (isCopied) showGlobalToast('已复制到剪贴板', 'success', COPIED_NOTICE_MS);
  else showGlobalToast('复制失败', 'error');
}

async function toFormattedHtml(markdown: string): Promise<string> {
  try {
    return (await import('@/design/markdown/formatted-html')).formattedHtml(markdown);
  } catch (error) {
    console.error('Failed to format text for the clipboard', error);
    return '';
  }
}
