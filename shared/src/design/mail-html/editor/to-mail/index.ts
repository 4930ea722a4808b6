import { combineSteps, unwrap, type Step } from '../dom';
import { addDirections } from './directions';
import { preserveSpaces } from './preserve-spaces';
import { wrapBlockImages } from './block-images';
import { restoreOriginalStyles } from './original-styles';
import { normalizeLines } from './normalize-lines';

const EDITOR_ATTRIBUTES = [
  'data-bare',
  'data-frame',
  'data-inline',
  'data-line',
  'data-new',
  'data-rt-image',
];

const removeEditorAttributes: Step = (body) => {
  for (const part of body.querySelectorAll('[data-untouched]')) unwrap(part);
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
