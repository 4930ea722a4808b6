import { wrap } from '../dom';

/** In the editor a picture has a line of its own. Bare, two would stand side by side in the mail. */
export function ownPictures(body: HTMLElement): void {
  for (const picture of body.querySelectorAll<HTMLElement>('img[data-rt-image]')) {
    const line = body.ownerDocument.createElement('p');
    const { textAlign } = picture.style;
    if (textAlign) line.setAttribute('style', `text-align:${textAlign};`);
    picture.style.textAlign = '';
    wrap([picture.closest('a') ?? picture], line);
  }
}
