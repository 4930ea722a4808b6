/*
 * Renders the main entries as a column of buttons and marks the one whose id equals the sidebar's
 * active section. Entries and the promotion flag come from one hook, and presses go to another, so
 * this component holds no state.
 */
import { GeneralPressable } from '@/design/controls/pressable';
import { EntryIcon } from '@/design/icons-product';
import { useSidebar } from '../sidebar-store';
import styles from './entries.module.css';
import { titleOfEntry } from './main-entries';
import { useMainEntries } from './use-main-entries';
import { usePressEntry } from './use-press-entry';

export function DockedEntries() {
  const { entries, showPromo } = useMainEntries();
  const section = useSidebar((state) => state.activeMainNav);
  const press = usePressEntry();
  return (
    <div className={styles.entries}>
      {entries.map((entry) => {
        // The current entry loses its hover effect and is announced as the current page, but it
        // can still be pressed. If no id matches, none is marked.
        const isActive = entry.id === section;
        return (
          <GeneralPressable
            key={entry.id}
            className={styles.entry}
            hoverEnabled={!isActive}
            focusRing="inset"
            webDomProps={{ 'aria-current': isActive ? 'page' : undefined }}
            onPress={() => press(entry)}
          >
            <EntryIcon name={entry.id} selected={isActive} size={20} />
            <span className={styles.name}>{titleOfEntry(entry)}</span>
            {showPromo && entry.id === 'knowledgeBase' ? <span className={styles.promo}>送会员</span> : null}
          </GeneralPressable>
        );
      })}
    </div>
  );
}
