import { ArrowUp } from 'lucide-react';
import { createContext, useState, type ReactNode, type UIEvent } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './frame.module.css';

/** The scrolling element around a long list, which renders only the visible rows. */
export const ScrollerContext = createContext<HTMLElement | null>(null);

const SHOW_TO_TOP_AFTER = 24;

/** The scrolling part of the docked panel, between header and footer. */
export function ScrollingBody({ children }: { children: ReactNode }) {
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const [isScrolled, setIsScrolled] = useState(false);
  const onScroll = ({ currentTarget }: UIEvent<HTMLElement>) =>
    setIsScrolled(currentTarget.scrollTop > SHOW_TO_TOP_AFTER);
  return (
    <div className={styles.body}>
      <div ref={setScroller} className={styles.scroller} onScroll={onScroll}>
        <ScrollerContext value={scroller}>{children}</ScrollerContext>
      </div>
      <div className={styles.fade} />
      <GeneralPressable
        accessibilityLabel="回到导航顶部"
        className={styles.toTop}
        focusable={isScrolled}
        webDomProps={{ inert: !isScrolled }}
        onPress={() => scroller?.scrollTo({ top: 0, behavior: 'smooth' })}
      >
        <ArrowUp size={14} aria-hidden /> 回到顶部
      </GeneralPressable>
    </div>
  );
}
