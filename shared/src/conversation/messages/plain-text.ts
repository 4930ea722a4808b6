/** Markdown syntax and its replacement, in this order. */
const RULES: readonly [syntax: RegExp, replacement: string][] = [
  // Headings
  [/^#{1,6}\s+/gm, ''],
  // Bold and italic. Characters within words and numbers are not syntax: "LED_T8_20W*2", "60*40*30" and "138****5678" stay unchanged.
  // Looks back at most 32 asterisks: for a line of thousands, the time would grow with the square of their number.
  [/(?<!\d\*{1,32})\*\*(?!\*)(.+?)\*\*/g, '$1'],
  [/(?<![a-z\d]\*{0,32})\*(.+?)\*(?![a-z\d])/gi, '$1'],
  [/(?<![a-z\d])__(.+?)__(?![a-z\d])/gi, '$1'],
  [/(?<![a-z\d])_(.+?)_(?![a-z\d])/gi, '$1'],
  // Code
  [/```[\w-]*\n?([\s\S]*?)```/g, '$1'],
  [/`([^`]+)`/g, '$1'],
  // References such as "[[3]](a.pdf)", then images, then links
  [/\[\[[^\]]*\]\]\([^)]*\)/g, ' '],
  [/!\[([^\]]*)\]\([^)]+\)/g, '$1'],
  [/\[[^\]]+\]\([^)]+\)/g, ' '],
  // Lists
  [/^\s*[-*+]\s+/gm, '• '],
  [/^\s*\d+\.\s+/gm, ''],
  // Empty lines
  [/\n{3,}/g, '\n\n'],
];

/** Converts Markdown to plain text. Links become a space. */
export const markdownToPlainText = (markdown: string | null | undefined): string =>
  RULES.reduce((text, [syntax, replacement]) => text.replace(syntax, replacement), markdown ?? '').trim();
