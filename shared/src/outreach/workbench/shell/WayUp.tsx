import { useEffect, useState, type RefObject } from 'react';
import { OutreachBackToTopButton } from '../../parts/OutreachBackToTopButton';

const BACK_TO_TOP_MIN_SCROLL = 240;

/** Leads back to the top once that is far. It listens by itself: scrolling draws nothing else. */
export function WayUp({
  scroller,
  isInHead,
}: {
  scroller: RefObject<HTMLElement | null>;
  isInHead: boolean;
}) {
  const [isFar, setFar] = useState(false);
  useEffect(() => {
    const { current: box } = scroller;
    const look = () => setFar((box?.scrollTop ?? 0) > BACK_TO_TOP_MIN_SCROLL);
    box?.addEventListener('scroll', look, { passive: true });
    return () => box?.removeEventListener('scroll', look);
  }, [scroller]);
  return (
    <OutreachBackToTopButton
      visible={isFar}
      isInHead={isInHead}
      onPress={() => scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })}
    />
  );
}
