/** The last focus move by code. */
export const lastMove = { to: null as EventTarget | null, time: 0 };
export const recordMove = (to: EventTarget | null): void =>
  void Object.assign(lastMove, { to, time: performance.now() });

/** Focuses an element in place of one that was removed or disabled, or that opened it. */
export function moveFocus(to: HTMLElement): void {
  to.focus({ preventScroll: true });
  recordMove(to);
}
