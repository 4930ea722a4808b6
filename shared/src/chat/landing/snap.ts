/** Whoever scrolls this far down is on the way to the examples. */
const ON_THE_WAY = 4000;
/** This near to them counts as there. */
const REACHED = 20;

/** Whether a scroll that came to rest is led on to the examples. */
export const endsInExplore = (offset: number, exploreTop: number): boolean =>
  offset >= ON_THE_WAY && offset < exploreTop - REACHED;
