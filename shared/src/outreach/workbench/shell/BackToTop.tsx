import { useEffect, useState, type RefObject } from 'react';
import { OutreachBackToTopButton } from '../../parts/OutreachBackToTopButton';

const BACK_TO_TOP_MIN_SCROLL = 240;

/** Shows the back-to-top button after some scrolling. Listens itself, so that scrolling re-renders nothing else. */
export function BackToTop({ scroller }: { scroller: RefObject<HTMLElement | null> }) {
  const [isVisible, setVisible] = useState(false);
  useEffect(() => {
    const { current: box } = scroller;
    const update = () => setVisible((box?.scrollTop ?? 0) > BACK_TO_TOP_MIN_SCROLL);
    box?.addEventListener('scroll', update, { passive: true });
    return () => box?.removeEventListener('scroll', update);
  }, [scroller]);
  return (
    <OutreachBackToTopButton
      visible={isVisible}
      onPress={() => scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })}
    />
  );
}
