import { useRef, type PointerEvent } from 'react';

const CLOSE_DISTANCE = 100;

function moveSheet(grip: Element, offset: number): void {
  const sheet = grip.closest<HTMLElement>('[role=dialog]');
  if (sheet) sheet.style.translate = offset ? `0 ${offset}px` : '';
}

/** Handlers for the grip of a bottom sheet: dragging it down by more than 100 px closes the sheet. */
export function useSheetDrag(onClose: (() => void) | undefined) {
  const start = useRef<number | null>(null);
  const distance = (event: PointerEvent) => Math.max(event.clientY - (start.current ?? event.clientY), 0);
  const release = (event: PointerEvent) => {
    if (start.current === null) return;
    const far = event.type === 'pointerup' && distance(event) > CLOSE_DISTANCE;
    start.current = null;
    moveSheet(event.currentTarget, 0);
    if (far) onClose?.();
  };
  return {
    onPointerDown: (event: PointerEvent) => {
      start.current = event.clientY;
      event.currentTarget.setPointerCapture?.(event.pointerId);
    },
    onPointerMove: (event: PointerEvent) => {
      if (start.current !== null) moveSheet(event.currentTarget, distance(event));
    },
    onPointerUp: release,
    onPointerCancel: release,
  };
}
