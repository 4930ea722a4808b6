import { isTouchOnly } from '@/platform/platform';
import { FIELDS } from './focus';
import { handFocusOn } from './late-press';
import { neighbourOf, wayUp } from './neighbour';
import { canFocus } from './tab-stops';

/** The page scrolls for the keyboard only; whoever uses the pointer has it where he wants it. */
function focusQuietly(element: HTMLElement | undefined, wasScrolledAway: boolean): void {
  if (!element) return;
  handFocusOn(element);
  if (!wasScrolledAway && element.matches(':focus-visible')) element.scrollIntoView?.({ block: 'nearest' });
}

/** Keys that may take away what has the focus; the others may as well scroll. */
const DELETES = /^(Enter| |Delete|Backspace)$/;

const hasNoPlace = (): boolean => document.activeElement === document.body;

/** Calls back once a control that is off or hidden can be used again or has gone, unless the user has moved on. */
function afterItsWork(control: HTMLElement, callBack: () => void): void {
  const watch = new AbortController();
  const { signal } = watch;
  const observer = new MutationObserver(() => {
    if (control.isConnected && !canFocus(control)) return;
    watch.abort();
    callBack();
  });
  observer.observe(document, { subtree: true, childList: true, attributeFilter: ['disabled', 'inert'] });
  signal.addEventListener('abort', () => observer.disconnect());
  for (const sign of ['focusin', 'pointerdown'])
    document.addEventListener(sign, () => watch.abort(), { capture: true, signal });
}

/**
 * What has the focus may be deleted, or be replaced by its own press. Then its neighbour takes over; otherwise the
 * keyboard would begin at the top of the page again. A button that is switched off while its work is done has the
 * focus again afterwards; where its page stays hidden until the next one has come, that one takes over.
 */
export function keepFocusInPage(): void {
  // Long lists take out the rows that leave the view; on a busy computer long after the scrolling.
  let hasScrolled = false;
  document.addEventListener('scroll', () => void (hasScrolled = true), { capture: true, passive: true });
  const noteKey = ({ key }: KeyboardEvent) => void (hasScrolled &&= !DELETES.test(key));
  document.addEventListener('keydown', noteKey, { capture: true });
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget || !(target instanceof HTMLElement)) return;
    const wasScrolledAway = hasScrolled;
    const way = wayUp(target);
    // Under fingers a field would bring up the keyboard, over half of the page that was just opened.
    const canTakeOver = (next: HTMLElement | undefined) =>
      !next?.matches(FIELDS) || target.matches(FIELDS) || !isTouchOnly();
    const wasOff = !canFocus(target);
    const giveBack = () =>
      // Whoever took it away may have another place for the focus.
      setTimeout(() => {
        if (!hasNoPlace()) return;
        if (!target.isConnected) {
          const next = neighbourOf(way);
          if (canTakeOver(next)) focusQuietly(next, wasScrolledAway);
        } else if (!canFocus(target)) afterItsWork(target, giveBack);
        else if (wasOff) handFocusOn(target);
      });
    giveBack();
  });
}
