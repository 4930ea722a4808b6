export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
interface Size {
  width: number;
  height: number;
}
const GAP = 12;
const EDGE = 16;

/**
 * Positions a box of this size beside the highlighted element: below, above, left or right, otherwise at the
 * bottom of the page.
 */
export function placeBeside(hole: Box, { width, height }: Size, page: Size): { left: number; top: number } {
  const clampToPage = (value: number, size: number, room: number) =>
    Math.max(EDGE, Math.min(value, room - size - EDGE));
  const left = clampToPage((hole.left + hole.right - width) / 2, width, page.width);
  const top = clampToPage(hole.top, height, page.height);
  if (hole.bottom + GAP + height + EDGE <= page.height) return { left, top: hole.bottom + GAP };
  if (hole.top - GAP - height >= EDGE) return { left, top: hole.top - GAP - height };
  if (hole.left - GAP - width >= EDGE) return { left: hole.left - GAP - width, top };
  if (hole.right + GAP + width + EDGE <= page.width) return { left: hole.right + GAP, top };
  return { left, top: page.height - height - EDGE };
}
