import { FolderOpen, Paperclip, Plus } from 'lucide-react';
import { useRef } from 'react';
import { GeneralDropdownItem, GeneralDropdownPanel, useDropdownKeyboard } from '@/design/controls/dropdown';
import { GeneralPopover } from '@/design/controls/popover';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './attach-menu.module.css';

export const ATTACH_MENU_WIDTH = 248;

interface Props {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onUpload: () => void;
  onReference: () => void;
}

/** The "+" of the composer: a new file, or one that is kept already. */
export function ComposerAttachMenu({ open, onOpenChange, onUpload, onReference }: Props) {
  const list = useRef<HTMLDivElement>(null);
  const rows = [
    { label: '上传文件', description: '图片、文档，单次最多 5 个', Icon: Paperclip, run: onUpload },
    { label: '引用文件', description: '从文件管理引用已保存的文件', Icon: FolderOpen, run: onReference },
  ];
  const commit = (index: number) => {
    onOpenChange(false);
    rows[index]?.run();
  };
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: rows.length,
    onOpenChange,
    onCommit: commit,
    takesFocus: true,
    listRef: list,
  });
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={onOpenChange}
      placement="top-start"
      offset={8}
      allowFlip={false}
      contentStyle={{ width: ATTACH_MENU_WIDTH }}
      content={
        <GeneralDropdownPanel
          role="menu"
          ariaLabel="添加内容"
          maxHeight={200}
          listRef={list}
          id={keyboard.listId}
          activeId={keyboard.activeOptionId}
        >
          {rows.map(({ label, description, Icon }, index) => (
            <GeneralDropdownItem
              key={label}
              id={keyboard.getOptionId(index)}
              label={label}
              description={description}
              leading={<Icon size={18} strokeWidth={1.8} aria-hidden />}
              active={index === keyboard.activeIndex}
              onLayout={keyboard.registerItemLayout(index)}
              onPress={() => commit(index)}
            />
          ))}
        </GeneralDropdownPanel>
      }
    >
      <GeneralPressable
        className={styles.plus}
        accessibilityLabel="添加文件"
        onPress={() => (open ? onOpenChange(false) : keyboard.handleTriggerPress())}
        webDomProps={{
          'aria-haspopup': 'menu',
          'aria-expanded': open,
          onKeyDown: keyboard.handleTriggerKeyDown,
        }}
      >
        <Plus size={20} strokeWidth={1.8} aria-hidden />
      </GeneralPressable>
    </GeneralPopover>
  );
}
