import { FolderOpen, Paperclip, Plus } from 'lucide-react';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { CHAT_ATTACHMENT_LIMIT } from '@/design/values/attachment-limit';
import styles from './attach-menu.module.css';

interface Props {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onUpload: () => void;
  onReference: () => void;
}

const ATTACH_MENU_WIDTH = 248;
const UPLOAD_HINT = `图片、文档，单次最多 ${CHAT_ATTACHMENT_LIMIT} 个`;

/** "+" menu of the composer: upload a new file or reference a stored one. */
export const ComposerAttachMenu = ({ open, onOpenChange, onUpload, onReference }: Props) => (
  <ActionMenu
    name="添加内容"
    open={open}
    onOpenChange={onOpenChange}
    placement="top-start"
    offset={8}
    width={ATTACH_MENU_WIDTH}
    actions={[
      { label: '上传文件', description: UPLOAD_HINT, Icon: Paperclip, run: onUpload },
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
