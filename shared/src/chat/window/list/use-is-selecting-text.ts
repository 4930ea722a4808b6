/*
 * A primary mouse press on the box's text sets a flag that rerenders the caller, and a release,
 * cancel or loss of window focus clears it.
 */
import { useEffect, useState, type RefObject } from 'react';

/** Returns true while the mouse button is held on the messages, when the user may be selecting text. */
export function useIsSelectingText(box: RefObject<HTMLElement | null>): boolean {
  const [isSelecting, setSelecting] = useState(false);
  useEffect(() => {
    const view = box.current;
    if (!view) return;
    const begin = ({ pointerType, button, target }: PointerEvent) => {
      // The closest control counts, so a press on an icon inside a button is excluded too.
      const isText = target instanceof Element && !target.closest('button,a,[role="button"],input,textarea');
      if (pointerType === 'mouse' && button === 0 && isText) setSelecting(true);
    };
    const end = () => setSelecting(false);
    view.addEventListener('pointerdown', begin);
    // Listens on the window, because the button may be released outside the box.
    for (const name of ['pointerup', 'pointercancel', 'blur']) window.addEventListener(name, end);
    return () => {
      view.removeEventListener('pointerdown', begin);
      for (const name of ['pointerup', 'pointercancel', 'blur']) window.removeEventListener(name, end);
    };
  }, [box]);
  return isSelecting;
}
