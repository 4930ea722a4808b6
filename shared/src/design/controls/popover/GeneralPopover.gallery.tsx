import { useState, type CSSProperties } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralPressable } from '../pressable';
import { GeneralPopover, type GeneralPopoverProps } from './GeneralPopover';

const button: CSSProperties = {
  padding: '7px 12px',
  border: '1px solid var(--c-border-1)',
  borderRadius: 8,
};
const card: CSSProperties = {
  padding: 12,
  border: '1px solid var(--c-border-1)',
  borderRadius: 12,
  background: 'var(--c-bg-1)',
  boxShadow: 'var(--shadow-md)',
};

function Live({ text, ...rest }: { text: string } & Partial<GeneralPopoverProps>) {
  const [open, setOpen] = useState(false);
  return (
    <GeneralPopover
      contentStyle={card}
      triggerStyle={{ width: 'fit-content' }}
      content={<div style={{ width: 160 }}>Müller Werkzeuge GmbH · 汉堡</div>}
      {...rest}
      visible={open}
      onOpenChange={setOpen}
    >
      <GeneralPressable style={button} onPress={() => setOpen(!open)}>
        {text}
      </GeneralPressable>
    </GeneralPopover>
  );
}

const gallery: GalleryEntry = {
  title: '弹出层',
  states: {
    下方居中: () => <Live text="打开" />,
    带箭头: () => <Live text="打开" placement="top" showArrow arrowColor="var(--c-bg-1)" />,
    右侧: () => <Live text="打开" placement="right-start" />,
    与触发器同宽: () => (
      <Live
        text="一个比较宽的触发器，内容与它同宽"
        matchTriggerWidth
        content="内容"
        placement="bottom-start"
      />
    ),
    画在触发器内: () => <Live text="只由使用者关闭" renderInline />,
    停用: () => <Live text="打不开" disabled />,
  },
};
export default gallery;
