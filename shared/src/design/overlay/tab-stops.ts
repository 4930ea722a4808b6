/** Text fields. */
export const FIELDS =
  'input:not([type=hidden],[type=checkbox],[type=radio],[type=button],[type=submit]),textarea,[contenteditable=true]';

const STOPS =
  'a[href],button,input:not([type=hidden]),select,textarea,iframe,summary,[tabindex],[contenteditable=true]';

const isVisible = (element: HTMLElement): boolean =>
  typeof element.checkVisibility !== 'function' || element.checkVisibility({ visibilityProperty: true });
export const canFocus = (element: HTMLElement): boolean =>
  !element.matches(':disabled,[aria-disabled=true],[inert],[inert] *') && isVisible(element);

/** The tab stops inside an element, in page order. */
export const tabStops = (box: HTMLElement): HTMLElement[] =>
  [...box.querySelectorAll<HTMLElement>(STOPS)].filter(
    (element) => element.tabIndex >= 0 && canFocus(element),
  );
