import { resolveStoredImageSrc } from '../../signature/stored-image';
import { isBlank, isBlock, renameElement, wrap } from '../dom';

/** Local paths (pasted from Word) and references to mail attachments, which recipients cannot load. */
const LOCAL_IMAGE = ['file:', 'blob:', 'cid:'].map((scheme) => `img[src^="${scheme}" i]`).join();

export function removeLocalImages(body: HTMLElement): void {
  for (const picture of body.querySelectorAll(`img:not([src]),${LOCAL_IMAGE}`)) picture.remove();
}

/**
 * Replaces image references copied from a signature by addresses: the service resolves references only in signatures.
 */
export function resolveSignatureImages(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img[src^="sigimg:" i]'))
    picture.setAttribute('src', resolveStoredImageSrc(picture.getAttribute('src') ?? ''));
}

/** Moves images without adjacent text into their own line and removes all formatting except the width. */
export function separateImages(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img')) {
    if (picture.closest('table')) continue;
    removeFormatting(picture);
    moveToOwnLine(picture, body);
  }
}

function removeFormatting(picture: HTMLImageElement): void {
  const width = Number.parseInt(picture.getAttribute('width') ?? picture.style.width, 10);
  for (const name of picture.getAttributeNames())
    if (!['src', 'alt'].includes(name)) picture.removeAttribute(name);
  if (width) picture.setAttribute('width', String(width));
}

const hasText = (node: Node | null): boolean => node !== null && !isBlock(node) && !isBlank(node.textContent);

function moveToOwnLine(picture: HTMLImageElement, body: HTMLElement): void {
  /** The image with the inline elements around it, such as a link. */
  let inline: HTMLElement = picture;
  for (let parent = picture.parentElement; parent && parent !== body; parent = parent.parentElement) {
    if (parent.matches('p,div,li,td,th,blockquote')) break;
    inline = parent;
  }
  if (hasText(inline.previousSibling) || hasText(inline.nextSibling)) return;

  const line = inline.parentElement;
  const isAlone = line !== body && line?.matches('p,div') && line.children.length === 1;
  if (isAlone) return;
  wrap([inline], body.ownerDocument.createElement('div'));
  // A paragraph cannot contain the new `div`.
  if (line?.localName === 'p') renameElement(line, 'div');
}

const EMOJI =
  /^(?=.*[\p{Extended_Pictographic}\p{Regional_Indicator}\u20E3])[\p{Extended_Pictographic}\p{Emoji_Component}]+$/u;

/** Replaces emoji images by their `alt` text: WhatsApp and web mail use images that do not load elsewhere. */
export function replaceEmojiImages(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img'))
    if (EMOJI.test(picture.alt)) picture.replaceWith(picture.alt);
}
