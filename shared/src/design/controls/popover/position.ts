import {
  buildPlacement,
  getOppositeSide,
  splitPlacement,
  type PopoverPlacement,
  type PopoverSide,
} from './placement';

/** A trigger's place in the window, in pixels. */
export interface AnchorRect {
  x: number;
  y: number;
  width: number;
  height: number;
}
interface ContentSize {
  width: number;
  height: number;
}
interface ContentPosition {
  top: number;
  left: number;
}

/** The arrow stays this far from the content's corners. */
const ARROW_INSET = 8;

const along = (align: string, start: number, length: number, contentLength: number): number => {
  if (align === 'start') return start;
  return align === 'end' ? start + length - contentLength : start + length / 2 - contentLength / 2;
};

/** Where the content stands when nothing is in its way. */
export function getPosition(
  placement: PopoverPlacement,
  anchor: AnchorRect,
  size: ContentSize,
  offset: number,
): ContentPosition {
  const { side, align } = splitPlacement(placement);
  if (side === 'top' || side === 'bottom') {
    return {
      top: side === 'top' ? anchor.y - size.height - offset : anchor.y + anchor.height + offset,
      left: along(align, anchor.x, anchor.width, size.width),
    };
  }
  return {
    top: along(align, anchor.y, anchor.height, size.height),
    left: side === 'left' ? anchor.x - size.width - offset : anchor.x + anchor.width + offset,
  };
}

/** Keeps the content off the window's edges; content larger than the window sticks to the upper left margin. */
export function clampPosition(
  { top, left }: ContentPosition,
  size: ContentSize,
  windowWidth: number,
  windowHeight: number,
  margin: number,
): ContentPosition {
  const clamp = (value: number, limit: number) => Math.min(Math.max(value, margin), Math.max(margin, limit));
  return {
    top: clamp(top, windowHeight - size.height - margin),
    left: clamp(left, windowWidth - size.width - margin),
  };
}

/** The opposite side when the wanted one leaves the window. It is not tested in turn: clamping does the rest. */
export function flipPlacement(
  placement: PopoverPlacement,
  { top, left }: ContentPosition,
  size: ContentSize,
  windowWidth: number,
  windowHeight: number,
  margin: number,
): PopoverPlacement {
  const { side, align } = splitPlacement(placement);
  const overflows: Record<PopoverSide, boolean> = {
    top: top < margin,
    bottom: top + size.height > windowHeight - margin,
    left: left < margin,
    right: left + size.width > windowWidth - margin,
  };
  return overflows[side] ? buildPlacement(getOppositeSide(side), align) : placement;
}

/** How far along the content's edge the arrow stands so that it points at the middle of the trigger. */
export function getArrowOffset(
  side: PopoverSide,
  anchor: AnchorRect,
  position: ContentPosition,
  size: ContentSize,
  arrowSize: number,
): number {
  const level = side === 'top' || side === 'bottom';
  const middle = level
    ? anchor.x + anchor.width / 2 - position.left
    : anchor.y + anchor.height / 2 - position.top;
  const length = level ? size.width : size.height;
  return Math.min(
    Math.max(middle - arrowSize / 2, ARROW_INSET),
    Math.max(ARROW_INSET, length - arrowSize - ARROW_INSET),
  );
}
