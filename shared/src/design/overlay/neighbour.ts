import { canFocus, tabStops } from './tab-stops';

/** The index of an element, or of one of its ancestors, in its parent. */
export interface PositionLevel {
  parent: Element;
  index: number;
}

/** Records the position of an element at each level of the page, to find its neighbours after it was removed. */
export function recordPosition(element: Element | undefined): PositionLevel[] {
  const levels: PositionLevel[] = [];
  for (let child = element; child?.parentElement; child = child.parentElement)
    levels.push({ parent: child.parentElement, index: [...child.parentElement.children].indexOf(child) });
  return levels;
}

/**
 * Only Tab may focus these: skip links become visible and outlines open a preview when focused, and some buttons must not be pressed
 * by accident.
 */
const isForTabOnly = (element: Element): boolean =>
  element.closest('[data-for-readers],[data-tab-only]') !== null;

const stopsOf = (element: Element): HTMLElement[] => {
  if (!(element instanceof HTMLElement) || isForTabOnly(element)) return [];
  // A whole page replaced the previous one, for example after switching users.
  const page = element.querySelector<HTMLElement>('main[tabindex]');
  if (page) return [page];
  const isStop = element.tabIndex >= 0 && element.matches('button,[tabindex]');
  if (!isStop) return tabStops(element).filter((stop) => !isForTabOnly(stop));
  return canFocus(element) ? [element] : [];
};

/** Finds the control closest to a removed element: the next one at its position, or the last one before it. */
export function findNeighbour(position: readonly PositionLevel[]): HTMLElement | undefined {
  for (const { parent, index } of position) {
    // Stops at the top level, to not focus other regions or the buttons of the title bar.
    if (parent.matches('body,#root,#root > *')) return undefined;
    if (!parent.isConnected) continue;
    const children = [...parent.children];
    const next = children.slice(index).flatMap(stopsOf)[0];
    const neighbour = next ?? children.slice(0, index).flatMap(stopsOf).at(-1);
    if (neighbour) return neighbour;
    // A page without controls gets the focus itself.
    if (parent instanceof HTMLElement && parent.matches('main[tabindex]')) return parent;
  }
  return undefined;
}
