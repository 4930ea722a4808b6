/** How much there is to read in a page's text. */

const A_MINUTE = 350;
const IMAGE = /!\[([^\]]*)\]\([^)]*\)/g;

/** Without code and images, and of each link its words. */
const stripMarkdownForSize = (markdown: string): string =>
  markdown.replaceAll(
    /```(?:[\s\S]*?```)?|!\[[^\]]*\]\([^)]*\)|\[([^\]]*)\]\([^)]*\)/g,
    (_, label?: string) => label ?? ' ',
  );

/** Characters without markup, and the minutes that they take. */
export function markdownSize(markdown: string | null | undefined): { chars: number; minutes: number } {
  const chars = stripMarkdownForSize(markdown ?? '').match(/[^ \t\n\r\f\v`#>*_~|-]/gu)?.length ?? 0;
  return { chars, minutes: Math.max(1, Math.round(chars / A_MINUTE)) };
}

/** The letters that a reader sees, without any space between them. */
export const visibleMarkdownText = (markdown: string | null | undefined): string =>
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
export const visibleMarkdownLength = (markdown: string | null | undefined): number =>
  visibleMarkdownText(markdown).length;

/** A page's own title stands above its text already. */
export function stripLeadingTitle(markdown: string): string {
  const lines = markdown.split('\n');
  const first = lines.findIndex((line) => line.trim());
  if (!/^#\s+\S/.test(lines[first]?.trim() ?? '')) return markdown;
  return lines
    .toSpliced(first, 1)
    .join('\n')
    .replace(/^\s*\n/, '');
}
