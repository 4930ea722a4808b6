/** Time until the text is removed; screen readers have read it by then. */
const REMOVE_AFTER_MS = 5000;
let region: HTMLElement | null = null;

/** Announces a text to screen readers, after their current output. */
export function announce(text: string): void {
  if (!region?.isConnected) {
    region = document.createElement('div');
    region.role = 'status';
    region.ariaAtomic = 'false';
    region.dataset['forReaders'] = '';
    // At the start of the body; at its end it would add a pixel to the height of the page.
    document.body.prepend(region);
  }
  const currentRegion = region;
  const line = document.createElement('p');
  line.textContent = text;
  // Screen readers only announce changes of a region that already exists.
  setTimeout(() => currentRegion.append(line), 100);
  setTimeout(() => line.remove(), REMOVE_AFTER_MS);
}
