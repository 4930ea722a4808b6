/** Restores the original styles, from which the browser has dropped the properties that only mail programs support. */
export function restoreOriginalStyles(body: HTMLElement): void {
  for (const element of body.querySelectorAll('[data-style]')) {
    element.setAttribute('style', element.getAttribute('data-style') ?? '');
    element.removeAttribute('data-style');
  }
}
