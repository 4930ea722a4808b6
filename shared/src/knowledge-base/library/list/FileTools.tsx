/*
 * Two controls for a single file: a star that toggles the favorite mark and a button that opens a
 * menu of actions. Neither keeps state of its own, so the star and the open menu change when the
 * caller passes new props.
 */
import { EllipsisVertical, Star } from 'lucide-react';
import type { FileLibraryItem } from '@/conversation/library/types';
import { IconButton } from '@/design/controls/button';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import type { FileAction } from '../file-actions';
import styles from './tools.module.css';

interface StarButtonProps {
  item: FileLibraryItem;
  onPress: (item: FileLibraryItem) => void;
}
export function StarButton({ item, onPress }: StarButtonProps) {
  const label = item.isFavorite ? '取消收藏' : '收藏';
  // `data-star` is set in both states, since the arrow keys find this button by the attribute's
  // presence, whatever its value.
  return (
    <IconButton
      Icon={Star}
      label={`${label} ${item.name}`}
      tip={label}
      className={styles['star']}
      data-star={item.isFavorite ? 'on' : 'off'}
      onClick={() => onPress(item)}
    />
  );
}

interface FileMenuProps {
  item: FileLibraryItem;
  actions: readonly FileAction[];
  /**
   * Controlled by the caller, which lets a table row open the menu by right click too.
   */
  open: boolean;
  onOpenChange: (open: boolean) => void;
}
export const FileMenu = ({ item, actions, open, onOpenChange }: FileMenuProps) => (
  <ActionMenu
    name={`${item.name} 的操作`}
    actions={actions}
    open={open}
    onOpenChange={onOpenChange}
    placement="bottom-end"
    offset={6}
    width={168}
  >
    {({ onPress, webDomProps }) => (
      <GeneralPressable
        onPress={onPress}
        accessibilityLabel={`${item.name} 的操作`}
        className={styles['more']}
        webDomProps={{ ...webDomProps, 'data-tip': '更多操作' }}
      >
        <EllipsisVertical size={16} aria-hidden />
      </GeneralPressable>
    )}
  </ActionMenu>
);
