import { Image, Paperclip, Plus } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { pickFiles } from '@/platform/files';
import { isNativeMobile } from '@/platform/platform';
import { SMART_CONFIG_FILE_ACCEPT } from '../../model/smart-files';

interface Props {
  /** How many more there may be. */
  room: number;
  disabled: boolean;
  onAdd: (files: File[]) => void;
}

/** Phones keep pictures and files apart, so there each has its own entry. */
export function AddFilesButton({ room, disabled, onAdd }: Props) {
  const [isOpen, setOpen] = useState(false);
  const pick = async (accept: string) => {
    const picked = await pickFiles({ accept, multiple: true, maxFiles: room });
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
