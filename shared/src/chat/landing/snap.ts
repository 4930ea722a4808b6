/** Whoever scrolls this far down is on the way to the examples. */
const DESKTOP_EXPLORE_SNAP_TRIGGER_PX = 4000;
/** This near to them counts as there. */
const DESKTOP_EXPLORE_SNAP_REACHED_MARGIN = 20;

/** Whether a scroll that came to rest is led on to the examples. */
export const endsInExplore = (offset: number, exploreTop: number): boolean =>
  offset >= DESKTOP_EXPLORE_SNAP_TRIGGER_PX && offset < exploreTop - DESKTOP_EXPLORE_SNAP_REACHED_MARGIN;
