import { useEffect, useId, useRef, useState, type ReactNode } from 'react';
import { usePlacement, type PopoverPlacement } from '../popover';
import styles from './tooltip.module.css';

interface BubbleProps {
  /** Returns the trigger; called once, on mount. */
  findTrigger: () => HTMLElement | null;
  placement: PopoverPlacement;
  maxWidth: number;
  children: ReactNode;
}

/** The visible tooltip; also sets `aria-describedby` of its trigger. */
export function Bubble({ findTrigger, placement, maxWidth, children }: BubbleProps) {
  const id = useId();
  const [trigger] = useState(() => ({ current: findTrigger() }));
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
