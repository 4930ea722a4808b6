import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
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
  children: ReactNode;
}

/** Height of the title bar plus a gap, in px. */
const MIN_TOP = 56;

/** Card that expands from its lower right corner on hover, over the content around it. */
export function ExpandingCard(props: ExpandingCardProps) {
  const { isOpen, onOpenChange, face, faceWidth, faceRadius, width, radius, children } = props;
  const slot = useRef<HTMLDivElement>(null);
  const small = useRef<HTMLDivElement>(null);
  const large = useRef<HTMLDivElement>(null);
  const [faceHeight, setFaceHeight] = useState(0);
  const [height, setHeight] = useState(0);
  const [dropDistance, setDropDistance] = useState(0);
  useOnLayout(small, ({ nativeEvent }) => setFaceHeight(nativeEvent.layout.height));
  useOnLayout(large, ({ nativeEvent }) => setHeight(nativeEvent.layout.height));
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
    // In a low window the card moves down until its top is visible. Updated on each frame, because window and
    // text box move independently.
    const updateDrop = () => {
      if (slot.current)
        setDropDistance(Math.max(0, MIN_TOP + height - slot.current.getBoundingClientRect().bottom));
      frame = requestAnimationFrame(updateDrop);
    };
    updateDrop();
    return () => cancelAnimationFrame(frame);
  }, [isOpen, height]);
  const size = isOpen
    ? { width, height: height || faceHeight, borderRadius: radius, bottom: -dropDistance }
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
        <div ref={large} className={styles.large} style={{ width }} tabIndex={-1} inert={!isOpen}>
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
