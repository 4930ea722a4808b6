import { useLayoutEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { createPortal } from 'react-dom';
import { useOnLayout } from '@/design/controls/layout-event';
import styles from '../window.module.css';

/** Keeps focus, selection and scroll position where the browser can move a connected element. */
function put(parent: Element, child: Element): void {
  if (parent.isConnected && child.isConnected && 'moveBefore' in parent)
    (parent as Element & { moveBefore(node: Element, before: null): void }).moveBefore(child, null);
  else parent.append(child);
}

interface PlaceProps {
  host: HTMLElement;
  parking: RefObject<HTMLElement | null>;
}
function Place({ host, parking }: PlaceProps) {
  const here = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const waiting = parking.current;
    if (here.current) put(here.current, host);
    return () => {
      if (waiting) put(waiting, host);
    };
  }, [host, parking]);
  return <div ref={here} />;
}

/**
 * Content that lives once and is shown wherever its place currently stands. Between two places it waits in the
 * parking element, which must be on the page.
 */
export function useMovable(
  content: ReactNode,
  onHeight: (height: number) => void,
): { parked: ReactNode; place: ReactNode; host: HTMLElement } {
  const parking = useRef<HTMLDivElement>(null);
  const [host] = useState(() => document.createElement('div'));
  const held = useRef(host);
  useOnLayout(held, (event) => onHeight(Math.round(event.nativeEvent.layout.height)));
  return {
    host,
    place: <Place host={host} parking={parking} />,
    parked: (
      <>
        <div ref={parking} className={styles.parking} />
        {createPortal(content, host)}
      </>
    ),
  };
}
