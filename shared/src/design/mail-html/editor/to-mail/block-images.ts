import { wrap } from '../dom';

/** Wraps each block image in a paragraph; otherwise two images would be side by side in the mail. */
export function wrapBlockImages(body: HTMLElement): void {
  for (const picture of body.querySelectorAll<HTMLElement>('img[data-rt-image]')) {
    const line = body.ownerDocument.createElement('p');
    const { textAlign } = picture.style;
    if (textAlign) line.setAttribute('style', `text-align:${textAlign};`);
    picture.style.textAlign = '';
    wrap([picture.closest('a') ?? picture], line);
  }
}
