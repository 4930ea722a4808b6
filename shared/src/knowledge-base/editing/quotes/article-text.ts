/** Maps between an article's elements and its text content. Offsets count UTF-16 units. */

/** A passage of the article's text. */
export interface TextRange {
  startOffset: number;
  /** Exclusive. */
  endOffset: number;
}
/** Whether two passages overlap; adjacent ones do not. */
export const overlapsQuote = (a: TextRange, b: TextRange): boolean =>
  Math.max(a.startOffset, b.startOffset) < Math.min(a.endOffset, b.endOffset);

interface EditHeading {
  heading: string;
  /** From 1. */
  order: number;
  /** Offset of the heading, whose section ends at the next one. */
  start: number;
}
export interface TextIndex {
  text: string;
  headings: readonly EditHeading[];
}

/** The text offset of a DOM position, which may lie between elements or outside the article. */
export function offsetIn(article: HTMLElement, node: Node, offset: number): number {
  const before = document.createRange();
  before.setStart(article, 0);
  before.setEnd(node, offset);
  return Math.min(before.toString().length, article.textContent.length);
}

export const textIndexOf = (article: HTMLElement): TextIndex => ({
  text: article.textContent,
  headings: [...article.querySelectorAll<HTMLElement>('[data-kb-heading]')]
    .filter(({ id }) => id)
    .map((heading, index) => ({
      heading: heading.textContent.trim(),
      order: index + 1,
      start: offsetIn(article, heading, 0),
    })),
});

export const headingForOffset = ({ headings }: TextIndex, offset: number): EditHeading | undefined =>
  headings.findLast(({ start }) => start <= offset);

/** The DOM ranges of a passage, one per text node. */
export function rangesOf(article: HTMLElement, start: number, end: number): Range[] {
  const ranges: Range[] = [];
  const texts = document.createTreeWalker(article, NodeFilter.SHOW_TEXT);
  let position = 0;
  for (let node = texts.nextNode(); node && position < end; node = texts.nextNode()) {
    const length = node.nodeValue?.length ?? 0;
    if (position + length > start) {
      const range = document.createRange();
      range.setStart(node, Math.max(0, start - position));
      range.setEnd(node, Math.min(length, end - position));
      ranges.push(range);
    }
    position += length;
  }
  return ranges;
}
