const WIDTH = 200;
const MARGIN = 8;

/** Left edge of the menu for a press at `x`: beside the finger, and never out of the window. */
export const menuLeft = (x: number, windowWidth: number): number =>
  windowWidth - x < WIDTH + MARGIN ? Math.max(MARGIN, x - WIDTH) : Math.min(x, windowWidth - WIDTH - MARGIN);
