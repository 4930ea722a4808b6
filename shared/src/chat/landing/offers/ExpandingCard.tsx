import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { TOUR_STEPS } from '@/conversation/tour';
import { useOnLayout } from '@/design/controls/layout-event';
import { GeneralPressable } from '@/design/controls/pressable';
import { tabStops, useOverlay } from '@/design/overlay';
import styles from './expanding-card.module.css';

interface ExpandingCardProps {
  /** Label and action of the collapsed form. */
  label: string;
  onPress: () => void;
  isOpen: boolean;
  onOpenChange: (isOpen: boolean) => void;
  /** The collapsed form: a round button or a small card. */
  face: ReactNode;
  faceWidth: number;
  faceRadius: number;
  faceColor?: string | undefined;
  width: number;
  radius: number;
  /** Expands above the text box instead of over it, for cards that nobody has asked for. */
  clearsTextBox?: boolean;
  children: ReactNode;
}

/** Height of the title bar plus a gap, in px. */
const MIN_TOP = 56;
/** Distance between the card and the text box, in px. */
const GAP = 8;
/** With less space above the text box, the card would show no text. */
const MIN_HEIGHT = 290;
const COMPOSER = `[data-tour=${TOUR_STEPS.box}]`;

/**
 * Places a card of this height, whose bottom is at `bottom`: below the title bar, and on request not over the text box.
 * Returns how far it moves down, and a limit for its height.
 */
function placeCard(
  bottom: number,
  height: number,
  clearsTextBox: boolean,
): { drop: number; maxHeight?: number } {
  const drop = Math.max(0, MIN_TOP + height - bottom);
  const box = clearsTextBox ? document.querySelector(COMPOSER)?.getBoundingClientRect() : undefined;
  const maxHeight = box ? Math.floor(box.top) - GAP - MIN_TOP : 0;
  const isCovered = box && bottom + drop > box.top && bottom + drop - height < box.bottom;
  return isCovered && maxHeight >= MIN_HEIGHT
    ? { drop: Math.floor(box.top) - GAP - bottom, maxHeight }
    : { drop };
}

/** Card that expands from its lower right corner on hover, over the content around it. */
export function ExpandingCard(props: ExpandingCardProps) {
  const { isOpen, onOpenChange, face, faceWidth, faceRadius, width, radius, children } = props;
  const { clearsTextBox = false } = props;
  const slot = useRef<HTMLDivElement>(null);
  const small = useRef<HTMLDivElement>(null);
  const large = useRef<HTMLDivElement>(null);
  const [faceHeight, setFaceHeight] = useState(0);
  /** Height of the whole content. */
  const [height, setHeight] = useState(0);
  const [{ drop, maxHeight }, setPlace] = useState<ReturnType<typeof placeCard>>({ drop: 0 });
  useOnLayout(small, ({ nativeEvent }) => setFaceHeight(nativeEvent.layout.height));
  useOnLayout(large, ({ nativeEvent: { layout } }) => {
    // At its limit, the box may be shorter than its content.
    if (layout.height < (maxHeight ?? Infinity)) setHeight(layout.height);
  });
  useLayoutEffect(() => {
    const [shown, hidden] = isOpen ? [large.current, small.current] : [small.current, large.current];
    // Moves the keyboard focus to the visible form, even if that has no button.
    if (shown && hidden?.contains(document.activeElement))
      (tabStops(shown)[0] ?? shown).focus({ preventScroll: true });
  }, [isOpen]);
  useOverlay({ open: isOpen, kind: 'panel', onEscape: () => onOpenChange(false) });
  useLayoutEffect(() => {
    if (!isOpen) return;
    let frame = 0;
    // Updated on each frame, because window and text box move independently.
    const update = () => {
      const next = placeCard(slot.current?.getBoundingClientRect().bottom ?? 0, height, clearsTextBox);
      setPlace((place) => (place.drop === next.drop && place.maxHeight === next.maxHeight ? place : next));
      frame = requestAnimationFrame(update);
    };
    update();
    return () => cancelAnimationFrame(frame);
  }, [isOpen, height, clearsTextBox]);
  const size = isOpen
    ? {
        width,
        height: Math.min(height || faceHeight, maxHeight ?? Infinity),
        borderRadius: radius,
        bottom: -drop,
      }
    : { width: faceWidth, height: faceHeight, borderRadius: faceRadius, bottom: 0 };
  return (
    <div
      ref={slot}
      className={styles.slot}
      style={{ width: faceWidth, height: faceHeight, visibility: faceHeight ? undefined : 'hidden' }}
      data-open={isOpen || undefined}
      onPointerEnter={() => onOpenChange(true)}
      onPointerLeave={() => onOpenChange(false)}
      onBlur={({ relatedTarget }) => {
        if (relatedTarget && !slot.current?.contains(relatedTarget)) onOpenChange(false);
      }}
    >
      <div className={styles.frame} style={{ ...size, background: props.faceColor }}>
        <div ref={large} className={styles.large} style={{ width, maxHeight }} tabIndex={-1} inert={!isOpen}>
          {children}
        </div>
        <div ref={small} className={styles.small} style={{ width: faceWidth }} inert={isOpen}>
          <GeneralPressable
            className={styles.press}
            accessibilityLabel={props.label}
            onPress={() => props.onPress()}
          >
            {face}
          </GeneralPressable>
        </div>
      </div>
    </div>
  );
}
