import type { ChatMessage } from '@/conversation/types';

const UNTITLED = '报告预览';
/** Marks inside words and numbers stay: "LED_T8_20W", "60*40*30". */
const MARKS = [
  /\*\*([^*]+)\*\*/g,
  /(?<![a-z\d])__([^_]+)__(?![a-z\d])/gi,
  /(?<![a-z\d])\*([^*]+)\*(?![a-z\d])/gi,
  /(?<![a-z\d])_([^_]+)_(?![a-z\d])/gi,
  /`([^`]+)`/g,
  /~~([^~]+)~~/g,
];

/** Removes the markdown marks from a line. */
function stripMarkdownLine(line: string): string {
  const bare = line
    .replace(/^#{1,6}\s+/, '')
    .replace(/^>\s?/, '')
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1');
  return MARKS.reduce((text, mark) => text.replace(mark, '$1'), bare).trim();
}

/** Returns the first non-empty line of the report. */
export function getReportPreviewTitleFromMarkdown(markdown: string, fallback = UNTITLED): string {
  const first = /\S[^\n]*/.exec(markdown)?.[0].trim() ?? '';
  return stripMarkdownLine(first) || fallback;
}

export const getReportPreviewTabLabel = (
  message: Pick<ChatMessage, 'report_markdown' | 'report_preview_markdown'> | undefined,
): string =>
  getReportPreviewTitleFromMarkdown(message?.report_markdown || message?.report_preview_markdown || '');
