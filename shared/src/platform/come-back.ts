import { COME_BACK } from './on-return';

/** Whoever has not touched mouse or keys for so long was away. */
const GONE_MS = 10 * 60_000;
const SIGNS = ['pointermove', 'pointerdown', 'wheel', 'keydown', 'visibilitychange', 'focus'] as const;

/**
 * A window that is left open and in front overnight hears of nothing when its user sits down again: the first movement
 * tells. Phones show a page again without giving it the focus. One that gets the focus has been told by that.
 */
export function tellOfComingBack(): void {
  let seenAt = Date.now();
  const see = ({ type }: Event) => {
    if (document.hidden) return;
    const goneFor = Date.now() - seenAt;
    seenAt = Date.now();
    if (goneFor >= GONE_MS && type !== 'focus') window.dispatchEvent(new Event(COME_BACK));
  };
  for (const sign of SIGNS) window.addEventListener(sign, see, { capture: true, passive: true });
}
