import { Copy, Ellipsis, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { GeneralPressable } from '../pressable';
import { ActionMenu } from './ActionMenu';

function Live() {
  const [open, setOpen] = useState(false);
  const [last, setLast] = useState('还没有选择');
  const action = (label: string, Icon: typeof Copy) => ({ label, Icon, run: () => setLast(label) });
  return (
    <ActionMenu
      name="更多操作"
      open={open}
      onOpenChange={setOpen}
      placement="bottom-start"
      width={180}
      triggerStyle={{ width: 'fit-content' }}
      actions={[
        action('重命名', Pencil),
        { ...action('复制链接', Copy), hasNews: true },
        { ...action('删除', Trash2), isDanger: true },
      ]}
    >
      {(trigger) => (
        <GeneralPressable
          {...trigger}
          style={{
            display: 'flex',
            gap: 8,
            alignItems: 'center',
            padding: '7px 12px',
            border: '1px solid var(--c-border-1)',
            borderRadius: 8,
          }}
        >
          <Ellipsis size={16} aria-hidden />
          {last}
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}

export default { title: '操作菜单', states: { 命令: () => <Live /> } } satisfies GalleryEntry;
