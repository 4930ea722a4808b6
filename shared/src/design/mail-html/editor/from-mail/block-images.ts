import { isBlankText, getLeaves } from '../dom';
import { styleOf } from '../style';

const SIZE = ['width', 'max-width', 'height'];

const hasOnly = (element: Element, attributes: readonly string[], styles: readonly string[]): boolean =>
  element.getAttributeNames().every((name) => attributes.includes(name)) &&
  [...styleOf(element).keys()].every((name) => styles.includes(name));

/**
 * Separates `image` nodes from `picture` nodes. An image that is alone in its line, like those inserted by the toolbar,
 * becomes an `image` with buttons for width and link. All others stay inline.
 */
export function markBlockImages(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img')) {
    const line = picture.closest<HTMLElement>('p,div');
    const link = picture.closest('a');
    const isOwn =
      line?.parentElement === body &&
      getLeaves(line).every((leaf) => leaf === picture || isBlankText(leaf)) &&
      hasOnly(line, ['style', 'align', 'data-line'], ['text-align']) &&
      hasOnly(picture, ['src', 'alt', 'width', 'style'], SIZE) &&
      (!link || hasOnly(link, ['href', 'target', 'rel'], []));
    if (!isOwn) {
      picture.dataset['inline'] = '';
      continue;
    }
    const side = styleOf(line).get('text-align') ?? line.getAttribute('align');
    if (side) picture.dataset['side'] = side;
    line.replaceWith(link ?? picture);
    link?.replaceChildren(picture);
  }
}
