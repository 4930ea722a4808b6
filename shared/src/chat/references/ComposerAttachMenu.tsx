import { FolderOpen, Paperclip, Plus } from 'lucide-react';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './attach-menu.module.css';

interface Props {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onUpload: () => void;
  onReference: () => void;
}

/** The "+" of the composer: a new file, or one that is kept already. */
export const ComposerAttachMenu = ({ open, onOpenChange, onUpload, onReference }: Props) => (
  <ActionMenu
    name="添加内容"
    open={open}
    onOpenChange={onOpenChange}
    placement="top-start"
    offset={8}
    width={248}
    actions={[
      { label: '上传文件', description: '图片、文档，单次最多 5 个', Icon: Paperclip, run: onUpload },
      { label: '引用文件', description: '从文件管理引用已保存的文件', Icon: FolderOpen, run: onReference },
    ]}
  >
    {(trigger) => (
      <GeneralPressable {...trigger} className={styles.plus} accessibilityLabel="添加文件">
        <Plus size={20} strokeWidth={1.8} aria-hidden />
      </GeneralPressable>
    )}
  </ActionMenu>
);
