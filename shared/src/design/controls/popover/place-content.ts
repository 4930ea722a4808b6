import { splitPlacement, type PopoverPlacement } from './placement';
import { clampPosition, flipPlacement, getArrowOffset, getPosition, type AnchorRect } from './position';

export interface PlacingRules {
  placement: PopoverPlacement;
  offset: number;
  allowFlip: boolean;
  safeMargin: number;
  arrowSize: number;
  /** Makes the content as wide as the trigger, but at least this wide; null keeps its own width. */
  matchWidth: number | null;
  /** The content is rendered inside the trigger's box instead of a portal. */
  inline: boolean;
}

function measureAnchor(element: HTMLElement): AnchorRect {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x, y, width, height };
}

/**
 * Positions the content beside its trigger. Writes to the element directly, so that the popover follows its trigger in
 * the same frame and without rendering. Does nothing while either element has no size.
 */
export function placeContent(trigger: HTMLElement, content: HTMLElement, rules: PlacingRules): void {
  const anchor = measureAnchor(trigger);
  if (anchor.width <= 0 || anchor.height <= 0) return;
  if (rules.matchWidth !== null) {
    setStyle(content, 'width', `${Math.max(anchor.width, rules.matchWidth)}px`);
  }
  const size = { width: content.offsetWidth, height: content.offsetHeight };
  if (size.width <= 0 || size.height <= 0) return;

  const screen = [window.innerWidth, window.innerHeight, rules.safeMargin] as const;
  const preferred = getPosition(rules.placement, anchor, size, rules.offset);
  const placement = rules.allowFlip
    ? flipPlacement(rules.placement, preferred, size, ...screen)
    : rules.placement;
  const position = clampPosition(getPosition(placement, anchor, size, rules.offset), size, ...screen);
  const { side } = splitPlacement(placement);

  setStyle(content, 'top', `${position.top - (rules.inline ? anchor.y : 0)}px`);
  setStyle(content, 'left', `${position.left - (rules.inline ? anchor.x : 0)}px`);
  setStyle(content, '--arrow-at', `${getArrowOffset(side, anchor, position, size, rules.arrowSize)}px`);
  if (content.dataset['side'] !== side) content.dataset['side'] = side;
}

/** Skips equal values, as writing them would still invalidate the layout. */
function setStyle(element: HTMLElement, name: string, value: string): void {
  if (element.style.getPropertyValue(name) !== value) element.style.setProperty(name, value);
}
