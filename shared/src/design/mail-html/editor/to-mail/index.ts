import { inTurn, unwrap, type Step } from '../dom';
import { directions } from './directions';
import { keepBlanks } from './kept-blanks';
import { blockPictures } from './block-pictures';
import { restoreWrittenStyles } from './written-styles';
import { plainLines } from './plain-lines';

const OWN_MARKS = ['data-bare', 'data-frame', 'data-inline', 'data-line', 'data-new', 'data-rt-image'];

const withoutOwnMarks: Step = (body) => {
  for (const part of body.querySelectorAll('[data-untouched]')) unwrap(part);
  for (const name of OWN_MARKS)
    for (const element of body.querySelectorAll(`[${name}]`)) element.removeAttribute(name);
};

/** What the engine holds, as mail programs draw it alike. */
export const toMail = inTurn(
  restoreWrittenStyles,
  plainLines,
  keepBlanks,
  blockPictures,
  directions,
  withoutOwnMarks,
);
