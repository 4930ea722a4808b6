import styles from './overlay.module.css';

const LEAVE_MS = 120;
/** Would load or play again in a copy. */
const LIVE = 'iframe,webview,video,audio,object,embed';

/**
 * Lets an overlay fade although it is already gone: what fades is a copy that nobody can press, reach or hear read
 * out. So an owner may drop a dialog together with everything it showed, and the page goes on at once.
 */
export function fadeOutCopy(element: HTMLElement, duration = LEAVE_MS, scale = 1): void {
  if (typeof element.animate !== 'function' || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  const copy = element.cloneNode(true) as HTMLElement;
  const originals = element.querySelectorAll('*');
  const scrolled: [Element, Element][] = [];
  for (const [index, part] of copy.querySelectorAll('*').entries()) {
    for (const name of ['id', 'name', 'role', 'data-testid']) part.removeAttribute(name);
    const original = originals[index];
    if (original?.scrollTop || original?.scrollLeft) scrolled.push([part, original]);
  }
  copy.removeAttribute('data-overlay');
  copy.classList.add(styles['leaving'] ?? '');
  copy.inert = true;
  copy.ariaHidden = 'true';
  element.before(copy);
  for (const [part, { scrollTop, scrollLeft }] of scrolled) Object.assign(part, { scrollTop, scrollLeft });
  for (const part of copy.querySelectorAll(LIVE)) part.remove();
  const fading = copy.animate(
    // Any scale, even 1, would have what covers the window measure itself by the copy.
    { opacity: [1, 0], ...(scale === 1 ? {} : { scale: [1, scale] }) },
    { duration, easing: 'ease-in', fill: 'forwards' },
  );
  fading.addEventListener('finish', () => copy.remove());
}
