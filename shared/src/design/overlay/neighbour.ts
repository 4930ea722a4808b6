import { canFocus, tabStops } from './tab-stops';

export interface Step {
  parent: Element;
  at: number;
}

/** Where an element stands, from its parent up; its neighbours can still be found when it has gone. */
export function wayUp(element: Element | undefined): Step[] {
  const steps: Step[] = [];
  for (let child = element; child?.parentElement; child = child.parentElement)
    steps.push({ parent: child.parentElement, at: [...child.parentElement.children].indexOf(child) });
  return steps;
}

// It shows over the page while it has the focus: only the tab key brings it there.
const isSkipLink = (element: Element): boolean => element.matches('[data-for-readers]');

const stopsOf = (element: Element): HTMLElement[] => {
  if (!(element instanceof HTMLElement) || isSkipLink(element)) return [];
  // Another user's page stands where the former one's stood.
  const page = element.querySelector<HTMLElement>('main[tabindex]');
  if (page) return [page];
  const isStop = element.tabIndex >= 0 && element.matches('button,[tabindex]');
  if (!isStop) return tabStops(element).filter((stop) => !isSkipLink(stop));
  return canFocus(element) ? [element] : [];
};

/** The nearest control to what has gone: what took its place, else the last one before it. */
export function neighbourOf(way: readonly Step[]): HTMLElement | undefined {
  for (const { parent, at } of way) {
    // Another part of the page is no neighbour, least of all the window's own buttons.
    if (parent.matches('body,#root,#root > *')) return undefined;
    if (!parent.isConnected) continue;
    const children = [...parent.children];
    const next = children.slice(at).flatMap(stopsOf)[0];
    const near = next ?? children.slice(0, at).flatMap(stopsOf).at(-1);
    if (near) return near;
    // A page that has nothing to press yet takes the focus itself.
    if (parent instanceof HTMLElement && parent.matches('main[tabindex]')) return parent;
  }
  return undefined;
}
