/** Length and reading time of a page's text. */

const CHARS_PER_MINUTE = 350;
const IMAGE = /!\[([^\]]*)\]\([^)]*\)/g;

/** Removes code and images and replaces links by their labels. */
const stripMarkdownForSize = (markdown: string): string =>
  markdown.replaceAll(
    /```(?:[\s\S]*?```)?|!\[[^\]]*\]\([^)]*\)|\[([^\]]*)\]\([^)]*\)/g,
    (_, label?: string) => label ?? ' ',
  );

/** For pages of the wiki: counts the characters without markup and code, and the minutes to read them. */
export function markdownSize(markdown: string | null | undefined): { chars: number; minutes: number } {
  const chars = stripMarkdownForSize(markdown ?? '').match(/[^ \t\n\r\f\v`#>*_~|-]/gu)?.length ?? 0;
  return { chars, minutes: Math.max(1, Math.round(chars / CHARS_PER_MINUTE)) };
}

const visibleMarkdownText = (markdown: string | null | undefined): string =>
  (markdown ?? '')
    .replaceAll(/```[^\n]*\n?([\s\S]*?)```/g, '$1')
    .replaceAll(IMAGE, '$1')
    .replaceAll(/\[([^\]]+)\]\([^)]*\)/g, '$1')
    .replaceAll(/<[^>]*>/g, '')
    .replaceAll(/^#{1,6}\s+/gm, '')
    .replaceAll(/^\s*>\s?/gm, '')
    .replaceAll(/^\s*[-*+]\s+/gm, '')
    .replaceAll(/^\s*\d+[.)]\s+/gm, '')
    .replaceAll(/[|`*_~\s]/g, '');
/** For business documents: counts the visible characters, including code. */
export const visibleMarkdownLength = (markdown: string | null | undefined): number =>
  visibleMarkdownText(markdown).length;

/** Removes the title, which the page shows above its text. */
export function stripLeadingTitle(markdown: string): string {
  const lines = markdown.split('\n');
  const first = lines.findIndex((line) => line.trim());
  if (!/^#\s+\S/.test(lines[first]?.trim() ?? '')) return markdown;
  return lines
    .toSpliced(first, 1)
    .join('\n')
    .replace(/^\s*\n/, '');
}
