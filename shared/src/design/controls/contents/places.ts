/** The first element of a list in page order that is not above the line; tops are read for a few of them only. */
export function firstBelow(elements: ArrayLike<Element>, line: number): number {
  let [from, to] = [0, elements.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    const element = elements[middle];
    if (element && element.getBoundingClientRect().top > line) to = middle;
    else from = middle + 1;
  }
  return from;
}

/** At once: a smooth way through parts that were never laid out ends far from its goal. */
export function scrollTo(scroller: HTMLElement, element: Element, below: number): void {
  const distance = () =>
    element.getBoundingClientRect().top - scroller.getBoundingClientRect().top - Math.round(below);
  scroller.scrollTop += distance();
}
