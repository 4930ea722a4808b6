import { neighbourOf, wayUp } from './neighbour';

/**
 * What has the focus may be deleted, or be replaced by its own press. Then its neighbour takes over; otherwise the
 * keyboard would begin at the top of the page again.
 */
export function keepFocusInPage(): void {
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget || !(target instanceof Element)) return;
    const way = wayUp(target);
    // Whoever took it away may have another place for the focus.
    setTimeout(() => {
      if (!target.isConnected && document.activeElement === document.body) neighbourOf(way)?.focus();
    });
  });
}
