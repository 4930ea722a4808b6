import { containsBlocks, isBlock, isBreak, renameElement, unwrap } from '../dom';

const LINES = 'p,div:not([data-frame],[data-untouched]),h1,h2,h3,h4,h5,h6';
/**
 * Lines to be stored as bare text: the editor adds a paragraph to every cell and list item, which would have margins.
 */
const BARE = '[data-bare],:is(td,th) > p[data-new],li > p:not([style*="margin" i])';

/** Adds a line break to empty lines and after a trailing break; without it, they have no height in mail programs. */
function addMissingBreak(line: HTMLElement): void {
  let last = line.lastChild;
  while (last?.lastChild) last = last.lastChild;
  const isEmptyCell = line.matches(':is(td,th) > :only-child') && line.matches(BARE);
  if (isBreak(last) || (!last && !isEmptyCell)) line.append(line.ownerDocument.createElement('br'));
}

function unwrapBare(line: HTMLElement): void {
  const before = line.previousSibling;
  const hasFormatting = line.matches('[style],[align],[dir]');
  if (!hasFormatting && (!before || isBlock(before))) unwrap(line);
  // An element is needed for the formatting, and to separate the line from a text before it.
  else renameElement(line, 'div');
}

/** Gives empty lines a height in other programs. */
export function addMissingBreaks(body: ParentNode): void {
  for (const line of body.querySelectorAll<HTMLElement>(LINES))
    if (!containsBlocks(line) && !line.closest('[data-untouched]')) addMissingBreak(line);
}

export function normalizeLines(body: HTMLElement): void {
  addMissingBreaks(body);
  for (const line of body.querySelectorAll<HTMLElement>(BARE)) unwrapBare(line);
}
