import { combineSteps, unwrap, type Step } from '../dom';
import { addDirections } from './directions';
import { wrapBlockImages } from './block-images';
import { normalizeLines } from './normalize-lines';

/** Restores the original styles, from which the browser has dropped the properties that only mail programs support. */
export function restoreOriginalStyles(body: ParentNode): void {
  for (const element of body.querySelectorAll('[data-style]')) {
    element.setAttribute('style', element.getAttribute('data-style') ?? '');
    element.removeAttribute('data-style');
  }
}

/** Replaces consecutive spaces by non-breaking ones, as HTML collapses them. */
function preserveSpaces(body: HTMLElement): void {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (text.data.includes('  ')) text.data = text.data.replace(/ (?= )/g, '\u00A0');
  }
}

const EDITOR_ATTRIBUTES = [
  'data-bare',
  'data-frame',
  'data-inline',
  'data-line',
  'data-new',
  'data-page',
  'data-rt-image',
  'data-second',
];

const removeEditorAttributes: Step = (body) => {
  for (const part of body.querySelectorAll('[data-untouched]')) unwrap(part);
  for (const picture of body.querySelectorAll('img[data-inline],img[data-rt-image]'))
    picture.removeAttribute('loading');
  for (const name of EDITOR_ATTRIBUTES)
    for (const element of body.querySelectorAll(`[${name}]`)) element.removeAttribute(name);
};

/** Converts the editor's DOM to HTML that looks the same in mail programs. */
export const toMail = combineSteps(
  restoreOriginalStyles,
  normalizeLines,
  preserveSpaces,
  wrapBlockImages,
  addDirections,
  removeEditorAttributes,
);
