import { containsBlocks, unwrap } from '../dom';
import { readFormatting } from '../nodes/block-formatting';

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
  // Top-level blocks are written separately, so adjacent texts without an element would become one line.
  for (const line of body.children) line.removeAttribute('data-bare');
}
