import { resolveStoredImageSrc } from '../../signature/stored-image';
import { isBlank, isBlock, renamed, wrap } from '../dom';

/** Word names pictures by their place on this computer, mail programs by their place in a mail: no reader finds them there. */
const ELSEWHERE = ['file:', 'blob:', 'cid:'].map((scheme) => `img[src^="${scheme}" i]`).join();

export function dropLocalPictures(body: HTMLElement): void {
  for (const picture of body.querySelectorAll(`img:not([src]),${ELSEWHERE}`)) picture.remove();
}

/** Only in a signature is the reference to a picture replaced when the mail goes out: copied from there, it needs its address. */
export function pictureAddresses(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img[src^="sigimg:" i]'))
    picture.setAttribute('src', resolveStoredImageSrc(picture.getAttribute('src') ?? ''));
}

const hasWords = (node: Node | null): boolean =>
  node !== null && !isBlock(node) && !isBlank(node.textContent);

/** A picture without words beside it gets a line of its own, with its width and no other look. */
export function picturesInLines(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img')) {
    if (picture.closest('table')) continue;
    const width = Number.parseInt(picture.getAttribute('width') ?? picture.style.width, 10);
    for (const name of picture.getAttributeNames())
      if (!['src', 'alt'].includes(name)) picture.removeAttribute(name);
    if (width) picture.setAttribute('width', String(width));
    let part: HTMLElement = picture;
    while (
      part.parentElement &&
      part.parentElement !== body &&
      !part.parentElement.matches('p,div,li,td,th,blockquote')
    )
      part = part.parentElement;
    if (hasWords(part.previousSibling) || hasWords(part.nextSibling)) continue;
    if (
      part.parentElement?.matches('p,div') &&
      part.parentElement !== body &&
      !part.parentElement.children[1]
    )
      continue;
    wrap([part], body.ownerDocument.createElement('div'));
    const around = part.parentElement?.parentElement;
    if (around?.localName === 'p') renamed(around, 'div');
  }
}
