import { GeneralSearchInput } from '@/design/controls/field';
import { useSidebar, useSidebarStore } from './sidebar-store';
import styles from './sidebar.module.css';

/** The search field of an area's list. The text stays when the user changes the area. */
export function SearchField({ placeholder }: { placeholder: string }) {
  const store = useSidebarStore();
  const search = useSidebar((state) => state.search);
  return (
    <div className={styles.search}>
      <GeneralSearchInput
        value={search}
        onChangeText={(text) => store.setState({ search: text })}
        placeholder={placeholder}
      />
    </div>
  );
}
