import {
  buildPlacement,
  getOppositeSide,
  splitPlacement,
  type PopoverPlacement,
  type PopoverSide,
} from './placement';

/** The position and size of a trigger in the window, in px. */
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

/** Minimum distance of the arrow to the corners of the content. */
const ARROW_INSET = 8;

const alignStart = (align: string, start: number, length: number, contentLength: number): number => {
  if (align === 'start') return start;
  return align === 'end' ? start + length - contentLength : start + length / 2 - contentLength / 2;
};

/** The position of the content for a placement, without regard to the window edges. */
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
      left: alignStart(align, anchor.x, anchor.width, size.width),
    };
  }
  return {
    top: alignStart(align, anchor.y, anchor.height, size.height),
    left: side === 'left' ? anchor.x - size.width - offset : anchor.x + anchor.width + offset,
  };
}

/** Keeps the content inside the window; content larger than the window is aligned to the upper left margin. */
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

/**
 * Returns the opposite side if the content leaves the window. That side is not checked; the position is clamped later.
 */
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

/** The offset of the arrow along the content's edge, pointing at the middle of the trigger. */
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
