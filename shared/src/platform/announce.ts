/** Long enough for every screen reader to have taken the text. */
const KEPT_MS = 5000;
let region: HTMLElement | null = null;

/** Tells screen readers alone, once they have finished what they are saying. */
export function announce(text: string): void {
  if (!region?.isConnected) {
    region = document.createElement('div');
    region.role = 'status';
    region.ariaAtomic = 'false';
    region.dataset['forReaders'] = '';
    // At the end of the page it would make the window one pixel taller, and anything scrolled into view would move it.
    document.body.prepend(region);
  }
  const place = region;
  const line = document.createElement('p');
  line.textContent = text;
  // A region must be known before it gets its text.
  setTimeout(() => place.append(line), 100);
  setTimeout(() => line.remove(), KEPT_MS);
}
