import { Ellipsis, EllipsisVertical, Pencil, Pin, PinOff, Trash2 } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { isDesktopHost } from '@/platform/platform';
import { navigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { ActionMenu, type MenuAction } from '@/design/controls/menu';
import { useSidebarStore } from '../sidebar-store';
import styles from './chats.module.css';

interface ChatMenuProps {
  chat: ChatConversation;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  isTabStop: boolean;
}

export function ChatMenu({ chat, open, onOpenChange, isTabStop }: ChatMenuProps) {
  const sidebar = useSidebarStore();
  const navigationStore = navigationContext.useStoreApi();
  const { id, name, is_pinned: isPinned = false } = chat;
  const actions: MenuAction[] = [
    {
      label: '编辑名称',
      Icon: Pencil,
      run: () => sidebar.setState({ renaming: { id, name: name ?? '' } }),
    },
    {
      label: isPinned ? '取消置顶' : '置顶',
      Icon: isPinned ? PinOff : Pin,
      run: () => void navigationStore.getState().pinConversation(id, !isPinned),
    },
    { label: '删除', Icon: Trash2, isDanger: true, run: () => sidebar.setState({ deleting: id }) },
  ];
  const Dots = isDesktopHost() ? EllipsisVertical : Ellipsis;
  return (
    <ActionMenu
      name="对话操作"
      actions={actions}
      isStrong
      open={open}
      onOpenChange={onOpenChange}
      placement="top-end"
      width={160}
    >
      {(trigger) => (
        <GeneralPressable
          {...trigger}
          accessibilityLabel="更多操作"
          className={styles.more}
          focusable={isTabStop || open}
        >
          <Dots size={16} aria-hidden />
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}
