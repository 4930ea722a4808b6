import { useEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { fadeOutCopy } from '@/design/overlay';
import { usePageDock } from '../window/model/use-page-dock';
import styles from './landing.module.css';

/** Same duration as the animation of `.float`. */
const DESKTOP_FLOAT_ANIM_MS = 420;
const DESKTOP_FLOAT_SCALE_FROM = 0.94;
/** The slot must be visible by this much before the composer returns to it. */
const DESKTOP_INPUT_DOCK_HYSTERESIS_PX = 8;

interface Dock {
  isFloating: boolean;
  /** Height of the empty slot, in px. */
  slotHeight: number | undefined;
  float: RefObject<HTMLDivElement | null>;
  setSlotHeight(change: (height: number | undefined) => number | undefined): void;
}

/**
 * Decides whether the composer is in its slot (its place in the start page) or floats at the bottom. It floats while
 * any of the slot's marker spans is out of view.
 */
export function useDock(
  area: RefObject<HTMLElement | null>,
  slot: RefObject<HTMLElement | null>,
  hasComposer: boolean,
): Dock {
  const float = useRef<HTMLDivElement>(null);
  const [isFloating, setFloating] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  const [slotHeight, setSlotHeight] = useState<number>();

  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => setLeaving(false), DESKTOP_FLOAT_ANIM_MS);
    return () => clearTimeout(timer);
  }, [isLeaving]);

  useEffect(() => {
    const { current: box } = slot;
    if (!hasComposer || isLeaving || !box || typeof IntersectionObserver === 'undefined') return;
    const visibility = new Map<Element, boolean>();
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting } of entries) visibility.set(target, isIntersecting);
        const shouldFloat = ![...visibility.values()].every(Boolean);
        if (shouldFloat === isFloating) return;
        if (isFloating) {
          if (float.current) fadeOutCopy(float.current, DESKTOP_FLOAT_ANIM_MS, DESKTOP_FLOAT_SCALE_FROM);
          setLeaving(true);
          setSlotHeight(undefined);
        } else setSlotHeight(box.offsetHeight);
        setFloating(shouldFloat);
      },
      { root: area.current, rootMargin: isFloating ? `-${DESKTOP_INPUT_DOCK_HYSTERESIS_PX}px 0px` : '0px' },
    );
    for (const marker of box.querySelectorAll(':scope > span')) observer.observe(marker);
    return () => observer.disconnect();
  }, [area, slot, hasComposer, isFloating, isLeaving]);

  return { isFloating: isFloating && hasComposer, slotHeight, float, setSlotHeight };
}

interface FloatingComposerProps {
  dock: Dock;
  /** An embedded chat is not at the bottom of the page. */
  isEmbedded: boolean;
  children: ReactNode;
}
/** The composer floating over the examples. Its empty slot grows along, so that returning to it moves nothing. */
export function FloatingComposer({ dock, isEmbedded, children }: FloatingComposerProps) {
  const [height, setHeight] = useState(0);
  useOnLayout(dock.float, ({ nativeEvent: { layout } }) => {
    const growth = height ? layout.height - height : 0;
    setHeight(layout.height);
    if (growth) dock.setSlotHeight((slotHeight) => slotHeight && slotHeight + growth);
  });
  usePageDock(isEmbedded ? 0 : height);
  return (
    <div ref={dock.float} className={styles.float} data-floating>
      <div>{children}</div>
    </div>
  );
}
