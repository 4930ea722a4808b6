import type { MouseEvent } from 'react';

/** Elements that handle clicks themselves. */
const INTERACTIVE =
  'button, a, input, textarea, label, [contenteditable=true], [role=button], [data-no-card-click]';

/** Whether a click was on the card itself, not on a control or dialog in it, and did not select text. */
export function isCardClick({ target, currentTarget, defaultPrevented }: MouseEvent<HTMLElement>): boolean {
  if (defaultPrevented || !(target instanceof Element) || !currentTarget.contains(target)) return false;
  const inner = target.closest(INTERACTIVE);
  if (inner && currentTarget.contains(inner)) return false;
  const selection = getSelection();
  return !selection || selection.isCollapsed || !selection.containsNode(currentTarget, true);
}
