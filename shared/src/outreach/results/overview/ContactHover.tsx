import { useState, type ReactNode } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { OutreachOverviewContactCard, type OverviewContactCardSpec } from './OutreachOverviewContactCard';
import styles from './progress.module.css';

const CONTACT_HOVER_CARD_MAX_WIDTH = 360;
const CONTACT_HOVER_GAP = 8;

/** A name that shows the contact's card on hover and focus. */
export function ContactHover({
  card,
  children,
}: {
  card: OverviewContactCardSpec | null;
  children: ReactNode;
}) {
  const [isShown, setShown] = useState(false);
  if (!card) return <span className={styles.name}>{children}</span>;
  return (
    <GeneralPopover
      visible={isShown}
      onOpenChange={setShown}
      placement="top-start"
      offset={CONTACT_HOVER_GAP}
      dismissOnOutsidePress={false}
      triggerStyle={{ minWidth: 0 }}
      // In a small window the card can cover the name. Without this it would then flicker.
      contentStyle={{ pointerEvents: 'none' }}
      content={<OutreachOverviewContactCard {...card} elevated width={CONTACT_HOVER_CARD_MAX_WIDTH} />}
    >
      <button
        type="button"
        className={styles.name}
        onPointerEnter={() => setShown(true)}
        onPointerLeave={() => setShown(false)}
        onFocus={() => setShown(true)}
        onBlur={() => setShown(false)}
      >
        {children}
      </button>
    </GeneralPopover>
  );
}
