import { isComposing } from '../controls/input/composition';
import { lastMove, recordMove } from './move-focus';
import { trackClicks } from './repeated-click';
import { FIELDS } from './tab-stops';

/** Presses within this time after a focus move by code were meant for the previous element. */
const REACTION_MS = 500;
const BUTTONS = 'button,a,[role=button],[role=link]';

/**
 * Ignores repeated Enter and Space presses that would hit another element: the pressed one may be gone, or has moved the
 * focus. Otherwise holding Enter could approve the next mail as well, or send a draft that nobody has read.
 */
export function ignoreAccidentalPresses(): void {
  trackClicks();
  /** The user's last action was Enter or Space on a control. */
  let isPressing = false;
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, target, repeat, timeStamp } = event;
    if (!(target instanceof Element)) return;
    const age = isPressing && lastMove.to === target ? timeStamp - lastMove.time : Infinity;
    isPressing = (key === 'Enter' || (key === ' ' && !target.matches(FIELDS))) && !isComposing(event);
    // In a text area, holding Enter adds lines.
    const isAccidental = repeat ? age < Infinity || target.matches(`${BUTTONS},input`) : age < REACTION_MS;
    if (isPressing && isAccidental) {
      event.preventDefault();
      // Open menus listen on the document as well.
      event.stopImmediatePropagation();
    } else recordMove(null);
  };
  // By a click or by typing, the user has chosen the element.
  const onChoice = ({ isTrusted }: Event) => {
    if (isTrusted) isPressing = false;
  };
  document.addEventListener('keydown', onKeyDown, true);
  document.addEventListener('pointerdown', onChoice, true);
  document.addEventListener('input', onChoice, true);
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof Element && target.matches(FIELDS)) recordMove(target);
  });
}
