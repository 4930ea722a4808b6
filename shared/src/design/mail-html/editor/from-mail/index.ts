import { inTurn } from '../dom';
import { frames } from './frames';
import { moveInlineInsideBlocks } from './inline-inside-blocks';
import { dropLastBreaks } from './last-breaks';
import { looksOfWords } from './looks-of-words';
import { blockPictures } from './block-pictures';
import { plainBoxes } from './plain-boxes';
import { textInLines } from './text-in-lines';
import { tidyTables } from './tidy-tables';
import { untouchedParts } from './untouched-parts';

/** A clean mail in the engine's terms. */
export const fromMail = inTurn(
  tidyTables,
  plainBoxes,
  moveInlineInsideBlocks,
  textInLines,
  untouchedParts,
  dropLastBreaks,
  frames,
  blockPictures,
  looksOfWords,
);
