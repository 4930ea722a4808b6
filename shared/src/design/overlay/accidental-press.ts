import { isComposing } from '../controls/input/composition';
import { FIELDS } from './tab-stops';

/** Presses within this time after an automatic focus move were meant for the previous element. */
const REACTION_MS = 500;
const BUTTONS = 'button,a,[role=button],[role=link]';

let isPressing = false;
let lastMove: { to: EventTarget | null; time: number } | null = null;

const recordMove = (to: EventTarget | null): void => {
  lastMove = isPressing ? { to, time: performance.now() } : null;
};
/** Focuses an element in place of one that was removed or disabled, or that opened it. */
export function moveFocus(to: HTMLElement): void {
  to.focus({ preventScroll: true });
  recordMove(to);
}

/**
 * Ignores repeated Enter and Space presses that would hit another element: the pressed one may be gone, or has moved the
 * focus. Otherwise holding Enter could approve the next mail as well, or send a draft that nobody has read.
 */
export function ignoreAccidentalPresses(): void {
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, target, repeat } = event;
    if (!(target instanceof Element)) return;
    isPressing = (key === 'Enter' || (key === ' ' && !target.matches(FIELDS))) && !isComposing(event);
    const age = lastMove?.to === target ? performance.now() - lastMove.time : Infinity;
    // In a text area, holding Enter adds lines.
    const isAccidental = repeat ? age < Infinity || target.matches(`${BUTTONS},input`) : age < REACTION_MS;
    if (isPressing && isAccidental) {
      event.preventDefault();
      // Open menus listen on the document as well.
      event.stopImmediatePropagation();
    } else lastMove = null;
  };
  // By a click or by typing, the user has chosen the element.
  const onChoice = ({ isTrusted }: Event) => {
    if (!isTrusted) return;
    isPressing = false;
    lastMove = null;
  };
  document.addEventListener('keydown', onKeyDown, true);
  document.addEventListener('pointerdown', onChoice, true);
  document.addEventListener('input', onChoice, true);
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof Element && target.matches(FIELDS)) recordMove(target);
  });
}
