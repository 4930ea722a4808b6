import { useEffect, useState, type RefObject } from 'react';

/** Whether the mouse is held among the messages: whoever marks words there needs them to stay under the pointer. */
export function useMarking(box: RefObject<HTMLElement | null>): boolean {
  const [isMarking, setMarking] = useState(false);
  useEffect(() => {
    const view = box.current;
    if (!view) return;
    const begin = ({ pointerType, button, target }: PointerEvent) => {
      const isText = target instanceof Element && !target.closest('button,a,[role="button"],input,textarea');
      if (pointerType === 'mouse' && button === 0 && isText) setMarking(true);
    };
    const end = () => setMarking(false);
    view.addEventListener('pointerdown', begin);
    for (const name of ['pointerup', 'pointercancel', 'blur']) window.addEventListener(name, end);
    return () => {
      view.removeEventListener('pointerdown', begin);
      for (const name of ['pointerup', 'pointercancel', 'blur']) window.removeEventListener(name, end);
    };
  }, [box]);
  return isMarking;
}
