import { RETURN_EVENT } from './on-return';

/** After this time without input, the user was away. */
const INACTIVE_MS = 10 * 60_000;
const ACTIVITY_EVENTS = [
  'pointermove',
  'pointerdown',
  'wheel',
  'keydown',
  'visibilitychange',
  'focus',
] as const;

/**
 * Sends `RETURN_EVENT` on the first input after a long inactivity. Needed for windows that stay in front, for example
 * overnight, and for phones, which show a page again without a focus event. Not sent on focus, which `onReturn` handles
 * itself.
 */
export function detectReturn(): void {
  let lastActivity = Date.now();
  const onActivity = ({ type }: Event) => {
    if (document.hidden) return;
    const inactiveMs = Date.now() - lastActivity;
    lastActivity = Date.now();
    if (inactiveMs >= INACTIVE_MS && type !== 'focus') window.dispatchEvent(new Event(RETURN_EVENT));
  };
  for (const name of ACTIVITY_EVENTS)
    window.addEventListener(name, onActivity, { capture: true, passive: true });
}
