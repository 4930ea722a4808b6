import { containsBlocks, unwrap } from '../dom';
import { styleOf } from '../style';
import { readFormatting } from '../nodes/block-formatting';

const LINES = 'p,[data-line],h1,h2,h3,h4,h5,h6,ul,ol';

/** Whether the only box of a mail is its page. Below a card, and below a table at its end, text can be added. */
const isPage = (box: Element): boolean =>
  box.lastElementChild?.matches(LINES) === true &&
  ![...styleOf(box).keys()].some((name) => /^(?:border|(?:max-)?width)/.test(name));

/** Marks visible boxes around blocks as frames and removes invisible ones. */
export function convertFrames(body: HTMLElement): void {
  for (const box of body.querySelectorAll('div')) {
    if (box.dataset['untouched'] !== undefined) continue;
    if (!containsBlocks(box)) {
      box.dataset['line'] = '';
      continue;
    }
    if (readFormatting(box)) {
      box.dataset['frame'] = '';
      continue;
    }
    for (const block of box.children)
      if (box.dir && !block.hasAttribute('dir')) block.setAttribute('dir', box.dir);
    unwrap(box);
  }
  const [page] = body.children;
  if (page?.matches('[data-frame]:only-child') && isPage(page)) page.setAttribute('data-page', '');
  // Top-level blocks are written separately, so adjacent texts without an element would become one line.
  for (const line of body.children) line.removeAttribute('data-bare');
}
