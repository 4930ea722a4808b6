import { holdsBlocks, unwrap } from '../dom';
import { lookOf } from '../nodes/look';

/** A box around blocks is a frame when it is seen, and nothing otherwise. */
export function frames(body: HTMLElement): void {
  for (const box of body.querySelectorAll('div')) {
    if (box.dataset['untouched'] !== undefined) continue;
    if (!holdsBlocks(box)) {
      box.dataset['line'] = '';
      continue;
    }
    if (lookOf(box)) {
      box.dataset['frame'] = '';
      continue;
    }
    for (const block of box.children)
      if (box.dir && !block.hasAttribute('dir')) block.setAttribute('dir', box.dir);
    unwrap(box);
  }
  // Each block of a mail is written by itself: two texts would run into one.
  for (const line of body.children) line.removeAttribute('data-bare');
}
