import { useCallback, useEffect, useState, type PointerEvent, type ReactNode } from 'react';
import { OverlayPortal } from '@/design/overlay';
import { Bubble } from './Bubble';
import styles from './tooltip.module.css';

interface TipAreaProps {
  children: ReactNode;
  delay?: number;
  /** Uses the colours of a card instead of the dark tooltip. */
  isPale?: boolean;
}

/**
 * Shows one shared tooltip for all descendants with `data-tip`; cheaper than a `Tooltip` for each icon of a long list.
 */
export function TipArea({ children, delay = 150, isPale = false }: TipAreaProps) {
  const [target, setTarget] = useState<HTMLElement | null>(null);
  return (
    <>
      <span
        className={styles['trigger']}
        onPointerOver={({ target: hovered, pointerType }: PointerEvent) =>
          setTarget(pointerType === 'touch' ? null : (hovered as Element).closest<HTMLElement>('[data-tip]'))
        }
        onPointerLeave={() => setTarget(null)}
        onPointerDown={() => setTarget(null)}
      >
        {children}
      </span>
      {target ? <DelayedTip key={target.dataset['tip']} {...{ target, delay, isPale }} /> : null}
    </>
  );
}

function DelayedTip({ target, delay, isPale }: { target: HTMLElement; delay: number; isPale: boolean }) {
  const [isDue, setIsDue] = useState(false);
  const findTrigger = useCallback(() => target, [target]);
  useEffect(() => {
    const timer = setTimeout(() => setIsDue(true), delay);
    return () => clearTimeout(timer);
  }, [delay]);
  if (!isDue) return null;
  return (
    <OverlayPortal layer="tooltip">
      <span className={isPale ? styles['pale'] : undefined}>
        <Bubble findTrigger={findTrigger} placement="top" maxWidth={280}>
          {target.dataset['tip']}
        </Bubble>
      </span>
    </OverlayPortal>
  );
}
