import { useEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { fadeOutCopy } from '@/design/overlay';
import { usePageDock } from '../window/model/use-page-dock';
import styles from './landing.module.css';

/** Keep in step with the animation of `.float`. */
const DESKTOP_FLOAT_ANIM_MS = 420;
const DESKTOP_FLOAT_SCALE_FROM = 0.94;
/** The slot must be this far back in view before the composer returns to it. */
const DESKTOP_INPUT_DOCK_HYSTERESIS_PX = 8;

interface Dock {
  isFloating: boolean;
  /** Holds the empty slot open. */
  room: number | undefined;
  float: RefObject<HTMLDivElement | null>;
  setRoom(change: (room: number | undefined) => number | undefined): void;
}

/**
 * Where the composer stands: in the page, or floating at the lower edge while its slot is out of view. It is in view while
 * each of the slot's spans is.
 */
export function useDock(
  area: RefObject<HTMLElement | null>,
  slot: RefObject<HTMLElement | null>,
  hasComposer: boolean,
): Dock {
  const float = useRef<HTMLDivElement>(null);
  const [isFloating, setFloating] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  const [room, setRoom] = useState<number>();

  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => setLeaving(false), DESKTOP_FLOAT_ANIM_MS);
    return () => clearTimeout(timer);
  }, [isLeaving]);

  useEffect(() => {
    const { current: box } = slot;
    if (!hasComposer || isLeaving || !box || typeof IntersectionObserver === 'undefined') return;
    const seen = new Map<Element, boolean>();
    const watch = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting } of entries) seen.set(target, isIntersecting);
        if ([...seen.values()].every(Boolean) !== isFloating) return;
        if (isFloating) {
          if (float.current) fadeOutCopy(float.current, DESKTOP_FLOAT_ANIM_MS, DESKTOP_FLOAT_SCALE_FROM);
          setLeaving(true);
          setRoom(undefined);
        } else setRoom(box.offsetHeight);
        setFloating(!isFloating);
      },
      { root: area.current, rootMargin: isFloating ? `-${DESKTOP_INPUT_DOCK_HYSTERESIS_PX}px 0px` : '0px' },
    );
    for (const sight of box.querySelectorAll(':scope > span')) watch.observe(sight);
    return () => watch.disconnect();
  }, [area, slot, hasComposer, isFloating, isLeaving]);

  return { isFloating: isFloating && hasComposer, room, float, setRoom };
}

interface FloatingComposerProps {
  dock: Dock;
  /** In a panel it stands at no edge of the page. */
  isEmbedded: boolean;
  children: ReactNode;
}
/** The composer over the examples. What is written here makes its empty slot grow too, so its return moves nothing. */
export function FloatingComposer({ dock, isEmbedded, children }: FloatingComposerProps) {
  const [height, setHeight] = useState(0);
  useOnLayout(dock.float, ({ nativeEvent: { layout } }) => {
    const grown = height ? layout.height - height : 0;
    setHeight(layout.height);
    if (grown) dock.setRoom((room) => room && room + grown);
  });
  usePageDock(isEmbedded ? 0 : height);
  return (
    <div ref={dock.float} className={styles.float} data-floating>
      <div>{children}</div>
    </div>
  );
}
