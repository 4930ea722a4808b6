/**
 * Markdown syntax and its replacement, in this order. Characters within words and numbers are not syntax:
 * "LED_T8_20W*2", "60*40*30" and "138****5678" stay unchanged. Looks back at most 32 asterisks: for a line of thousands, the
 * time would grow with the square of their number.
 */
const RULES: readonly [RegExp, string][] = [
  [/^#{1,6}\s+/gm, ''],
  [/(?<!\d\*{1,32})\*\*(?!\*)(.+?)\*\*/g, '$1'],
  [/(?<![a-z\d]\*{0,32})\*(.+?)\*(?![a-z\d])/gi, '$1'],
  [/(?<![a-z\d])__(.+?)__(?![a-z\d])/gi, '$1'],
  [/(?<![a-z\d])_(.+?)_(?![a-z\d])/gi, '$1'],
  [/```[\w-]*\n?([\s\S]*?)```/g, '$1'],
  [/`([^`]+)`/g, '$1'],
  [/\[\[[^\]]*\]\]\([^)]*\)/g, ' '],
  [/!\[([^\]]*)\]\([^)]+\)/g, '$1'],
  [/\[[^\]]+\]\([^)]+\)/g, ' '],
  [/^\s*[-*+]\s+/gm, '• '],
  [/^\s*\d+\.\s+/gm, ''],
  [/\n{3,}/g, '\n\n'],
];

/** Converts Markdown to plain text. Links become a space. */
export const markdownToPlainText = (markdown: string | null | undefined): string =>
  RULES.reduce((text, [mark, rest]) => text.replace(mark, rest), markdown ?? '').trim();
