import { combineSteps } from '../dom';
import { convertFrames } from './frames';
import { moveInlineInsideBlocks } from './inline-inside-blocks';
import { removeTrailingBreaks } from './trailing-breaks';
import { mergeInlineStyles } from './merge-inline-styles';
import { markBlockImages } from './block-images';
import { convertBoxes } from './convert-boxes';
import { trimInlineBoxes } from './trim-inline-boxes';
import { wrapTextInLines } from './wrap-text-in-lines';
import { normalizeTables } from './normalize-tables';
import { markUntouchedParts } from './untouched-parts';

/** Converts a sanitized mail to the structure that the editor schema expects. */
export const fromMail = combineSteps(
  normalizeTables,
  convertBoxes,
  moveInlineInsideBlocks,
  wrapTextInLines,
  markUntouchedParts,
  removeTrailingBreaks,
  convertFrames,
  markBlockImages,
  trimInlineBoxes,
  mergeInlineStyles,
);
