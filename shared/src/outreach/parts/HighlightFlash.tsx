import { useEffect, useRef, type ReactNode, type RefObject } from 'react';
import styles from './highlight-flash.module.css';

const HIGHLIGHT_FLASH_HOLD_MS = 550;
const HIGHLIGHT_FLASH_FADE_MS = 950;

/** Scrolls a box into view and highlights it whenever `nonce` changes to a number above 0. */
function useHighlightFlash(nonce: number): RefObject<HTMLDivElement | null> {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Component tests have no animations.
    if (nonce <= 0 || !box.current?.animate) return;
    box.current.scrollIntoView({ block: 'nearest' });
    const duration = HIGHLIGHT_FLASH_HOLD_MS + HIGHLIGHT_FLASH_FADE_MS;
    const highlight = { borderColor: 'var(--c-brand-1)', background: 'var(--c-brand-10)' };
    const flash = box.current.animate(
      [
        highlight,
        { ...highlight, offset: HIGHLIGHT_FLASH_HOLD_MS / duration },
        { borderColor: 'transparent', background: 'transparent' },
      ],
      { duration },
    );
    return () => flash.cancel();
  }, [nonce]);
  return box;
}

export const HighlightFlash = ({
  nonce = 0,
  children,
}: {
  nonce?: number | undefined;
  children: ReactNode;
}) => (
  <div ref={useHighlightFlash(nonce)} className={styles.flash}>
    {children}
  </div>
);
