import { useLayoutEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { createPortal } from 'react-dom';
import { useOnLayout } from '@/design/controls/layout-event';
import styles from '../window.module.css';

/** `moveBefore` keeps focus, selection and scroll position, where the browser supports it. */
function moveElement(parent: Element, child: Element): void {
  if (parent.isConnected && child.isConnected && 'moveBefore' in parent)
    (parent as Element & { moveBefore(node: Element, before: null): void }).moveBefore(child, null);
  else parent.append(child);
}

interface MovablePlaceProps {
  host: HTMLElement;
  parking: RefObject<HTMLElement | null>;
}
function MovablePlace({ host, parking }: MovablePlaceProps) {
  const here = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const waiting = parking.current;
    if (here.current) moveElement(here.current, host);
    return () => {
      if (waiting) moveElement(waiting, host);
    };
  }, [host, parking]);
  return <div ref={here} />;
}

/**
 * Renders content once and moves its element to the current `place`. Without a place it waits in the `parked`
 * element, which must be in the page.
 */
export function useMovable(
  content: ReactNode,
  onHeight: (height: number) => void,
): { parked: ReactNode; place: ReactNode; host: HTMLElement } {
  const parking = useRef<HTMLDivElement>(null);
  const [host] = useState(() => document.createElement('div'));
  const hostRef = useRef(host);
  useOnLayout(hostRef, (event) => onHeight(Math.round(event.nativeEvent.layout.height)));
  return {
    host,
    place: <MovablePlace host={host} parking={parking} />,
    parked: (
      <>
        <div ref={parking} className={styles.parking} />
        {createPortal(content, host)}
      </>
    ),
  };
}
