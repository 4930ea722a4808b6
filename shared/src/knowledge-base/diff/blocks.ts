/** Splits a page's markdown into blocks: paragraphs, headings, lists and fenced code. */

export interface DocBlock {
  markdown: string;
  /** The latest heading at or before it. */
  section: string | null;
}

/** Unifies line ends, collapses empty lines and removes those around the text. Blanks after the last word stay. */
export function normalizeMarkdown(text: string): string {
  const lines = text.replace(/\r\n?/g, '\n').replace(/^\s*\n/, '');
  const emptyLinesAtEnd = lines.indexOf('\n', lines.trimEnd().length);
  return (emptyLinesAtEnd < 0 ? lines : lines.slice(0, emptyLinesAtEnd)).replace(/\n{3,}/g, '\n\n');
}

const fencePattern = /^\s*(?:```|~~~)/;
const headingPattern = /^\s{0,3}#{1,6}\s+(.*)$/;

/** The text of the heading that a block starts with, without the "#" on both sides. */
export function headingText(block: string): string | null {
  const [line = ''] = block.split('\n', 1);
  const [, text = ''] = headingPattern.exec(line) ?? [];
  const trimmed = text.trimEnd();
  const closing = /\s#+$/.exec(trimmed);
  return (closing ? trimmed.slice(0, closing.index) : trimmed).trim() || null;
}

/** Splits at empty lines, except within fenced code. */
export function splitDocBlocks(text: string): DocBlock[] {
  const blocks: DocBlock[] = [];
  let section: string | null = null;
  let collected: string[] = [];
  let isFenced = false;
  const close = () => {
    const markdown = normalizeMarkdown(collected.join('\n'));
    collected = [];
    if (!markdown) return;
    section = headingText(markdown) ?? section;
    blocks.push({ markdown, section });
  };
  for (const line of normalizeMarkdown(text).split('\n')) {
    if (fencePattern.test(line)) isFenced = !isFenced;
    else if (!isFenced && !line.trim()) {
      close();
      continue;
    }
    collected.push(line);
  }
  close();
  return blocks;
}
