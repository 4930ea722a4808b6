import { Download, Quote, X } from 'lucide-react';
import type { GalleryEntry } from '../../gallery-entry';
import { Button } from './Button';
import { IconButton } from './IconButton';

const TONES = ['primary', 'plain', 'quiet'] as const;
const draw = (props: Parameters<typeof Button>[0]) => (
  <div style={{ display: 'flex', gap: 12, alignItems: 'center' }}>
    {TONES.map((tone) => (
      <Button key={tone} tone={tone} {...props} />
    ))}
  </div>
);

export default {
  title: '按钮',
  states: {
    普通: draw({ children: '保存' }),
    小: draw({ children: '下载', size: 'small', Icon: Download }),
    不可用: draw({ children: '保存', disabled: true }),
    图标: (
      <>
        <IconButton Icon={Quote} label="引用到对话" />
        <IconButton Icon={X} label="关闭" disabled />
      </>
    ),
  },
} satisfies GalleryEntry;
