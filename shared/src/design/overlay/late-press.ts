import { isComposing } from '../controls/input/composition';

/** Nobody answers sooner to a focus that has moved. */
const SEEN_MS = 300;
const BUTTONS = 'button,a,[role=button],[role=link]';

let isPressing = false;
let moved: { to: HTMLElement; at: number } | null = null;

/** For a focus that the user has not moved: what had it has gone. */
export function handFocusOn(to: HTMLElement): void {
  to.focus({ preventScroll: true });
  moved = isPressing ? { to, at: performance.now() } : null;
}

/**
 * A key held down or pressed twice presses once. The button may have gone with its first press, and what has the focus
 * then is another one: the next mail would be approved, or this one sent at once.
 */
export function dropLatePresses(): void {
  document.addEventListener(
    'keydown',
    (event) => {
      const { key, target, repeat } = event;
      isPressing = (key === 'Enter' || key === ' ') && !isComposing(event);
      if (!isPressing || !(target instanceof Element) || !target.matches(BUTTONS)) return;
      const isLate = moved?.to === target && performance.now() - moved.at < SEEN_MS;
      if (!repeat && !isLate) return;
      event.preventDefault();
      event.stopPropagation();
    },
    true,
  );
}
