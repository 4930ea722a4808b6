// @ts-check
/** Pictures for outreach: recipients, and the "under development" illustration. */
import { numbered } from './characters.mjs';
import { blob, lit, moved, oval, shape } from './pen.mjs';

const character = (/** @type {number} */ index) => numbered[index]?.() ?? '';

/** Several heads side by side, the one in the middle in front; 150 × 60. */
export const group = () =>
  moved(character(1), 'translate(4 6) scale(.52)') +
  moved(character(3), 'translate(94 6) scale(.52)') +
  moved(character(0), 'translate(45 0) scale(.6)');
export const single = () => character(12);

/** A character behind a laptop. */
export const developer = () =>
  moved(character(0), 'translate(12 0) scale(.76)') +
  shape('M18 58H82Q86 58 86 62L83 92H17L14 62Q14 58 18 58Z', lit('#5C6985', '#39445C')) +
  blob(50, 75, 7, 7, '#40D2BF') +
  shape('M8 91H92Q92 98 85 98H15Q8 98 8 91Z', '#2B3446');

export const puff = () =>
  oval(32, 60, 24, 22, '#E6EBF1') +
  oval(66, 62, 26, 22, '#E6EBF1') +
  oval(50, 42, 26, 24, '#F1F4F8') +
  oval(50, 66, 36, 16, '#F1F4F8');
