/** Finds the first element below the line by binary search; `elements` must be in page order. */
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

/** Scrolls without animation: a smooth scroll through content that was not laid out yet misses its target. */
export function scrollTo(scroller: HTMLElement, element: Element, below: number): void {
  const distance = () =>
    element.getBoundingClientRect().top - scroller.getBoundingClientRect().top - Math.round(below);
  scroller.scrollTop += distance();
}
