import { BookmarkX, Ellipsis } from 'lucide-react';
import { useState } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { navigationContext } from '@/navigation/navigation-context';
import { createTempChatConversation } from '@/navigation/new-chat';
import styles from './header.module.css';

/** What can be done with the favourites group on show. */
export function FavoriteMenu() {
  const [isOpen, setOpen] = useState(false);
  const navigation = navigationContext.useStoreApi();

  async function remove(): Promise<void> {
    setOpen(false);
    const { selectedGroupId: id, handleDeleteGroup } = navigation.getState();
    // It goes from the list, and from view, only once the service has agreed.
    if (id === null || !(await handleDeleteGroup(id))) return;
    const { selectedGroupId, setSelectedGroupId, onConversationSelect } = navigation.getState();
    if (selectedGroupId !== null && selectedGroupId !== id) return;
    setSelectedGroupId(null);
    onConversationSelect(createTempChatConversation());
  }
  return (
    <GeneralPopover
      visible={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      content={
        <div className={styles.menu}>
          <button type="button" onClick={() => void remove()}>
            <BookmarkX size={16} aria-hidden />
            取消收藏
          </button>
        </div>
      }
    >
      <button
        type="button"
        className={styles.action}
        aria-label="更多"
        aria-expanded={isOpen}
        onClick={(event) => {
          event.stopPropagation();
          setOpen(!isOpen);
        }}
      >
        <Ellipsis size={16} aria-hidden />
      </button>
    </GeneralPopover>
  );
}
