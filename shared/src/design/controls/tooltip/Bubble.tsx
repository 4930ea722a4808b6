import { useEffect, useId, useMemo, useRef, type ReactNode } from 'react';
import { usePlacement, type PopoverPlacement } from '../popover';
import styles from './tooltip.module.css';

interface BubbleProps {
  /** Returns the trigger; called on mount and whenever the function changes. */
  findTrigger: () => HTMLElement | null;
  placement: PopoverPlacement;
  maxWidth: number;
  children: ReactNode;
}

/** The visible tooltip; also sets `aria-describedby` of its trigger. */
export function Bubble({ findTrigger, placement, maxWidth, children }: BubbleProps) {
  const id = useId();
  const trigger = useMemo(() => ({ current: findTrigger() }), [findTrigger]);
  const bubble = useRef<HTMLDivElement>(null);
  usePlacement(trigger, bubble, true, { placement, safeMargin: 8 });
  useEffect(() => {
    const element = trigger.current;
    if (!element || element.hasAttribute('aria-describedby')) return;
    element.setAttribute('aria-describedby', id);
    return () => element.removeAttribute('aria-describedby');
  }, [trigger, id]);
  return (
    <div ref={bubble} id={id} role="tooltip" className={styles['bubble']} style={{ maxWidth }}>
      {children}
    </div>
  );
}
