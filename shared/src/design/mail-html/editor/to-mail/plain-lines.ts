import { holdsBlocks, isBlock, isBreak, renamed, unwrap } from '../dom';

const LINES = 'p,div:not([data-frame],[data-untouched]),h1,h2,h3,h4,h5,h6';
/** The engine puts a line into every cell and list item; mail programs would draw its distances. */
const BARE = '[data-bare],:is(td,th) > p[data-new],li > p:first-child:not([style],[align],[dir])';

/** An empty line of the engine has no height in a mail program, unless there is a break in it; nor has one after a last break. */
function spellOutBreaks(line: HTMLElement): void {
  let last = line.lastChild;
  while (last?.lastChild) last = last.lastChild;
  const isEmptyCell = line.matches(':is(td,th) > :only-child') && line.matches(BARE);
  if (isBreak(last) || (!last && !isEmptyCell)) line.append(line.ownerDocument.createElement('br'));
}

function unwrapBare(line: HTMLElement): void {
  const before = line.previousSibling;
  const hasLook = line.matches('[style],[align],[dir]');
  if (!hasLook && (!before || isBlock(before))) unwrap(line);
  // Two texts side by side would be one line, and a look needs an element.
  else renamed(line, 'div');
}

export function plainLines(body: HTMLElement): void {
  for (const line of body.querySelectorAll<HTMLElement>(LINES))
    if (!holdsBlocks(line) && !line.closest('[data-untouched]')) spellOutBreaks(line);
  for (const line of body.querySelectorAll<HTMLElement>(BARE)) unwrapBare(line);
}
