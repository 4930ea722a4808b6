const WIDTH = 200;
const MARGIN = 8;

/** Returns the left edge of the menu for a press at `x`; keeps it inside the window. */
export const menuLeft = (x: number, windowWidth: number): number =>
  windowWidth - x < WIDTH + MARGIN ? Math.max(MARGIN, x - WIDTH) : Math.min(x, windowWidth - WIDTH - MARGIN);
