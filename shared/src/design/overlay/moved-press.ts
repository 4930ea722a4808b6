import { FIELDS } from './tab-stops';

/** A hand may shake this far during a press. */
const STILL_PX = 4;

/**
 * Leaving a text field can move the page: its text becomes a new row, an error appears. What the user is pressing at that
 * moment then moves away before the button is released, and the browser would click what is around it instead.
 */
export function followMovedPresses(): void {
  let press: { target: Element; x: number; y: number } | null = null;
  const onPointerDown = ({ target, clientX: x, clientY: y }: PointerEvent) => {
    press = target instanceof Element && document.activeElement?.matches(FIELDS) ? { target, x, y } : null;
  };
  const onClick = (event: MouseEvent) => {
    const begun = press;
    press = null;
    if (!begun?.target.isConnected || begun.target.contains(event.target as Node)) return;
    if (Math.hypot(event.clientX - begun.x, event.clientY - begun.y) > STILL_PX) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    begun.target.dispatchEvent(new MouseEvent('click', event));
  };
  document.addEventListener('pointerdown', onPointerDown, true);
  document.addEventListener('click', onClick, true);
}
