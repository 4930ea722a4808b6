import styles from './overlay.module.css';

const FADE_MS = 120;
/** Elements that would load or play again in a copy. */
const MEDIA = 'iframe,webview,video,audio,object,embed';

/**
 * Fades out an inert copy of a removed overlay. So a caller can unmount a dialog with its content immediately.
 */
export function fadeOutCopy(element: HTMLElement, duration = FADE_MS, scale = 1): void {
  if (typeof element.animate !== 'function' || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  const copy = element.cloneNode(true) as HTMLElement;
  const originals = element.querySelectorAll('*');
  const scrolledParts: [Element, Element][] = [];
  for (const [index, part] of copy.querySelectorAll('*').entries()) {
    for (const name of ['id', 'name', 'role', 'data-testid']) part.removeAttribute(name);
    const original = originals[index];
    if (original?.scrollTop || original?.scrollLeft) scrolledParts.push([part, original]);
  }
  copy.removeAttribute('data-overlay');
  copy.classList.add(styles['leaving'] ?? '');
  copy.inert = true;
  copy.ariaHidden = 'true';
  element.before(copy);
  for (const [part, { scrollTop, scrollLeft }] of scrolledParts)
    Object.assign(part, { scrollTop, scrollLeft });
  for (const part of copy.querySelectorAll(MEDIA)) part.remove();
  const animation = copy.animate(
    // Any `scale`, even 1, makes the copy the containing block of its fixed descendants.
    { opacity: [1, 0], ...(scale === 1 ? {} : { scale: [1, scale] }) },
    { duration, easing: 'ease-in', fill: 'forwards' },
  );
  animation.addEventListener('finish', () => copy.remove());
}
