import { isComposing } from '../controls/input/composition';

/** Presses within this time after an automatic focus move were meant for the previous element. */
const REACTION_MS = 300;
const BUTTONS = 'button,a,[role=button],[role=link]';

let isPressing = false;
let lastMove: { to: HTMLElement; time: number } | null = null;

/** Focuses an element in place of one that was removed or disabled. */
export function moveFocus(to: HTMLElement): void {
  to.focus({ preventScroll: true });
  lastMove = isPressing ? { to, time: performance.now() } : null;
}

/**
 * Ignores repeated Enter and Space presses that would hit another button: the pressed one may be gone, and the focus has
 * moved to its neighbour. Otherwise holding Enter could approve the next mail as well.
 */
export function ignoreAccidentalPresses(): void {
  document.addEventListener(
    'keydown',
    (event) => {
      const { key, target, repeat } = event;
      isPressing = (key === 'Enter' || key === ' ') && !isComposing(event);
      if (!isPressing || !(target instanceof Element) || !target.matches(BUTTONS)) return;
      const isAccidental = lastMove?.to === target && performance.now() - lastMove.time < REACTION_MS;
      if (!repeat && !isAccidental) return;
      event.preventDefault();
      event.stopPropagation();
    },
    true,
  );
}
