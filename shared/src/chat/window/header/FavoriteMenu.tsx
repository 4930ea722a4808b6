import { BookmarkX, Ellipsis } from 'lucide-react';
import { useState } from 'react';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { navigationContext } from '@/navigation/navigation-context';
import { createTempChatConversation } from '@/navigation/new-chat';
import styles from './header.module.css';

/** Menu of the open favourites group. */
export function FavoriteMenu() {
  const [isOpen, setOpen] = useState(false);
  const navigationStore = navigationContext.useStoreApi();

  async function remove(): Promise<void> {
    const { selectedGroupId: id, handleDeleteGroup } = navigationStore.getState();
    // The group is removed only after the service has confirmed it.
    if (id === null || !(await handleDeleteGroup(id))) return;
    const { isFavoriteMode, selectedGroupId, onConversationSelect } = navigationStore.getState();
    // The user may have opened another group or a chat meanwhile.
    if (!isFavoriteMode || selectedGroupId !== null) return;
    onConversationSelect(createTempChatConversation());
  }
  return (
    <ActionMenu
      name="更多"
      actions={[{ label: '取消收藏', Icon: BookmarkX, run: () => void remove() }]}
      open={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      width={140}
    >
      {(trigger) => (
        <GeneralPressable {...trigger} accessibilityLabel="更多" className={styles.action}>
          <Ellipsis size={16} aria-hidden />
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}
