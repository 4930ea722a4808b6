import { useState } from 'react';
import { Button } from '@/design/controls/button';
import type { GalleryEntry } from '@/design/gallery-entry';
import { OutreachAccountSelect } from './OutreachAccountSelect';
import { OutreachAvatarPickerModal } from './OutreachAvatarPickerModal';
import type { OutreachAccountOption, OutreachAccountSelectProps } from './props';

const OPTIONS: OutreachAccountOption[] = [
  { id: 1, label: 'lin@haichuan.example', status: 'OK' },
  { id: 2, label: 'export-department-of-the-whole-group@haichuan-international.example', status: 'OK' },
  { id: 3, label: 'sales@haichuan.example', status: 'CREDENTIALS' },
  { id: 4, label: 'LinkedIn #4', status: 'OK', occupiedByAgentName: '北美包装采购触达助手' },
];
const nothing = () => undefined;

function Select({ value: first = null, ...rest }: Partial<OutreachAccountSelectProps>) {
  const [value, setValue] = useState(first);
  return (
    <OutreachAccountSelect
      options={OPTIONS}
      placeholder="选择已授权邮箱（可选）"
      footerAction={{ label: '添加新邮箱账号', onPress: nothing }}
      {...rest}
      value={value}
      onChange={setValue}
    />
  );
}

function Avatars() {
  const [isOpen, setOpen] = useState(false);
  const [avatar, setAvatar] = useState('outreach_avatar_03');
  return (
    <>
      <Button onClick={() => setOpen(true)}>选择头像</Button>
      {isOpen ? (
        <OutreachAvatarPickerModal
          selectedAvatarId={avatar}
          onSelect={setAvatar}
          onClose={() => setOpen(false)}
        />
      ) : null}
    </>
  );
}

export default {
  title: '发信账号',
  states: {
    未选: <Select />,
    已选: <Select value={1} />,
    '已选，名称很长': <Select value={2} />,
    已失效: <Select value={3} hasError />,
    不可更改: <Select value={1} locked />,
    只读: <Select readOnly />,
    没有可用账号: <Select options={OPTIONS.slice(2)} />,
    头像: <Avatars />,
  },
} satisfies GalleryEntry;
