import { ArrowUp } from 'lucide-react';
import { createContext, useState, type ReactNode, type UIEvent } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './frame.module.css';

/** What scrolls the docked panel, for long lists that draw only what is in view. */
export const ScrollerContext = createContext<HTMLElement | null>(null);

const SHOWS_WAY_BACK_AFTER = 24;

/** The docked panel between header and footer. */
export function ScrollingBody({ children }: { children: ReactNode }) {
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const [isDown, setIsDown] = useState(false);
  const onScroll = ({ currentTarget }: UIEvent<HTMLElement>) =>
    setIsDown(currentTarget.scrollTop > SHOWS_WAY_BACK_AFTER);
  return (
    <div className={styles.body}>
      <div ref={setScroller} className={styles.scroller} onScroll={onScroll}>
        <ScrollerContext value={scroller}>{children}</ScrollerContext>
      </div>
      <div className={styles.fade} />
      <GeneralPressable
        accessibilityLabel="回到导航顶部"
        className={styles.toTop}
        focusable={isDown}
        webDomProps={{ inert: !isDown }}
        onPress={() => scroller?.scrollTo({ top: 0, behavior: 'smooth' })}
      >
        <ArrowUp size={14} aria-hidden /> 回到顶部
      </GeneralPressable>
    </div>
  );
}
