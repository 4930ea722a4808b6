import { BookmarkX, Ellipsis } from 'lucide-react';
import { useState } from 'react';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { navigationContext } from '@/navigation/navigation-context';
import { createTempChatConversation } from '@/navigation/new-chat';
import styles from './header.module.css';

/** What can be done with the favourites group on show. */
export function FavoriteMenu() {
  const [isOpen, setOpen] = useState(false);
  const navigation = navigationContext.useStoreApi();

  async function remove(): Promise<void> {
    const { selectedGroupId: id, handleDeleteGroup } = navigation.getState();
    // It goes from the list, and from view, only once the service has agreed.
    if (id === null || !(await handleDeleteGroup(id))) return;
    const { isFavoriteMode, selectedGroupId, onConversationSelect } = navigation.getState();
    // Another group, or a chat, may be open by now.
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
