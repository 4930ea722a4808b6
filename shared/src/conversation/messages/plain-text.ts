/** Each mark of markdown and what is left of it in plain text; the order matters. */
const RULES: readonly [RegExp, string][] = [
  [/^#{1,6}\s+/gm, ''],
  [/\*\*(.+?)\*\*/g, '$1'],
  [/\*(.+?)\*/g, '$1'],
  [/__(.+?)__/g, '$1'],
  [/_(.+?)_/g, '$1'],
  [/```[\w-]*\n?([\s\S]*?)```/g, '$1'],
  [/`([^`]+)`/g, '$1'],
  [/\[\[[^\]]*\]\]\([^)]*\)/g, ' '],
  [/!\[([^\]]*)\]\([^)]+\)/g, '$1'],
  [/\[[^\]]+\]\([^)]+\)/g, ' '],
  [/^\s*[-*+]\s+/gm, '• '],
  [/^\s*\d+\.\s+/gm, ''],
  [/\n{3,}/g, '\n\n'],
];

/** A text for selecting and for places that draw no markdown. Links leave a blank, without their text. */
export const markdownToPlainText = (markdown: string | null | undefined): string =>
  RULES.reduce((text, [mark, rest]) => text.replace(mark, rest), markdown ?? '').trim();
