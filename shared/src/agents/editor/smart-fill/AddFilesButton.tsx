import { Image, Paperclip, Plus } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { pickFiles } from '@/platform/files';
import { isNativeMobile } from '@/platform/platform';
import { SMART_CONFIG_FILE_ACCEPT } from '../../model/smart-fill';

interface Props {
  /** The number of files that can still be added. */
  remaining: number;
  disabled: boolean;
  onAdd: (files: File[]) => void;
}

/** Picks files to upload. Phones have separate pickers for pictures and files, so there it opens a menu. */
export function AddFilesButton({ remaining, disabled, onAdd }: Props) {
  const [isOpen, setOpen] = useState(false);
  const pick = async (accept: string) => {
    const picked = await pickFiles({ accept, multiple: true, maxFiles: remaining });
    if (!picked.canceled && picked.files.length) onAdd(picked.files);
  };
  if (!isNativeMobile())
    return (
      <Button
        size="small"
        Icon={Plus}
        disabled={disabled}
        onClick={() => void pick(SMART_CONFIG_FILE_ACCEPT)}
      >
        添加文件
      </Button>
    );
  return (
    <ActionMenu
      name="添加文件"
      actions={[
        { label: '上传图片', Icon: Image, run: () => void pick('image/*') },
        { label: '上传文件', Icon: Paperclip, run: () => void pick(SMART_CONFIG_FILE_ACCEPT) },
      ]}
      open={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      offset={4}
      width={160}
    >
      {(trigger) => (
        <GeneralPressable {...trigger} disabled={disabled}>
          添加文件
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}
