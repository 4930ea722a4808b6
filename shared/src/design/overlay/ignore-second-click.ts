/** Ignores the second click of the double click that closed an overlay; it would press what was behind the overlay. */
export function ignoreSecondClick(overlay: Element): void {
  const listeners = new AbortController();
  const ignore = (event: MouseEvent) => {
    if (event.detail < 2) return listeners.abort();
    if (overlay.isConnected && !overlay.matches('[inert]')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  for (const type of ['mousedown', 'click', 'dblclick'] as const)
    window.addEventListener(type, ignore, { capture: true, signal: listeners.signal });
}
