import { useEffect, useState, type PointerEvent, type ReactNode } from 'react';
import { OverlayPortal } from '@/design/overlay';
import { Bubble } from './Bubble';
import styles from './tooltip.module.css';

interface TipAreaProps {
  children: ReactNode;
  delay?: number;
  /** Drawn as the cards around it are. */
  isPale?: boolean;
}

/** One tooltip for everything in here that has a `data-tip`: rows with a dozen small marks need no dozen of them. */
export function TipArea({ children, delay = 150, isPale = false }: TipAreaProps) {
  const [mark, setMark] = useState<HTMLElement | null>(null);
  return (
    <>
      <span
        className={styles['trigger']}
        onPointerOver={({ target, pointerType }: PointerEvent) =>
          setMark(pointerType === 'touch' ? null : (target as Element).closest<HTMLElement>('[data-tip]'))
        }
        onPointerLeave={() => setMark(null)}
        onPointerDown={() => setMark(null)}
      >
        {children}
      </span>
      {mark ? <LateTip key={mark.dataset['tip']} {...{ mark, delay, isPale }} /> : null}
    </>
  );
}

function LateTip({ mark, delay, isPale }: { mark: HTMLElement; delay: number; isPale: boolean }) {
  const [isDue, setIsDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsDue(true), delay);
    return () => clearTimeout(timer);
  }, [delay]);
  if (!isDue) return null;
  return (
    <OverlayPortal layer="tooltip">
      <span className={isPale ? styles['pale'] : undefined}>
        <Bubble find={() => mark} placement="top" maxWidth={280}>
          {mark.dataset['tip']}
        </Bubble>
      </span>
    </OverlayPortal>
  );
}
