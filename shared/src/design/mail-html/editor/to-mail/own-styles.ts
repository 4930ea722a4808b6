/** The browser has read the styles, and dropped what only mail programs know: they go out as they were written. */
export function ownStyles(body: HTMLElement): void {
  for (const element of body.querySelectorAll('[data-style]')) {
    element.setAttribute('style', element.getAttribute('data-style') ?? '');
    element.removeAttribute('data-style');
  }
}
