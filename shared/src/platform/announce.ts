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
    document.body.append(region);
  }
  const place = region;
  const line = document.createElement('p');
  line.textContent = text;
  // A region must be known before it gets its text.
  setTimeout(() => place.append(line), 100);
  setTimeout(() => line.remove(), KEPT_MS);
}
