/** Restores styles as their author wrote them: the browser has dropped the properties that only mail programs know. */
export function restoreWrittenStyles(body: HTMLElement): void {
  for (const element of body.querySelectorAll('[data-style]')) {
    element.setAttribute('style', element.getAttribute('data-style') ?? '');
    element.removeAttribute('data-style');
  }
}
