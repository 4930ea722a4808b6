const INTERACTIVE =
  'a, button, input, textarea, select, summary, video, audio, [role=button], [role=link], [role=checkbox], ' +
  '[role=radio], [role=dialog], [role=toolbar], [contenteditable=true]';

/** A press meant for the row itself: not for something in it, not from a dialog it opened, no end of a selection. */
export function isOwnPress(target: EventTarget, row: HTMLElement): boolean {
  if (!(target instanceof Element) || !row.contains(target)) return false;
  const pressed = target.closest(INTERACTIVE);
  if (pressed && pressed !== row && row.contains(pressed)) return false;
  return window.getSelection()?.isCollapsed !== false;
}
