/*
 * Draws the main areas as icon buttons for the collapsed sidebar. The list and the promotion flag
 * come from useMainEntries, the highlight from activeMainNav in the sidebar store. A press goes to
 * usePressEntry, which navigates and leaves the highlight to follow the address.
 */
import { EntryIcon } from '@/design/icons-product';
import { RailItem } from '../frame/RailItem';
import { useSidebar } from '../sidebar-store';
import styles from './entries.module.css';
import { titleOfEntry } from './main-entries';
import { useMainEntries } from './use-main-entries';
import { usePressEntry } from './use-press-entry';

export function RailEntries() {
  const { entries, showPromo } = useMainEntries();
  const section = useSidebar((state) => state.activeMainNav);
  const press = usePressEntry();
  return entries.map((entry) => {
    const title = titleOfEntry(entry);
    // The mark on the icon is only visual, so the spoken label names the promotion as well.
    const hasPromo = showPromo && entry.id === 'knowledgeBase';
    return (
      <RailItem
        key={entry.id}
        label={title}
        tooltip={title}
        accessibilityLabel={hasPromo ? `${title}，送会员活动` : title}
        isActive={entry.id === section}
        icon={
          <span className={styles.railIcon} data-promo={hasPromo || undefined}>
            <EntryIcon name={entry.id} selected={entry.id === section} size={22} />
          </span>
        }
        onPress={() => press(entry)}
      />
    );
  });
}
