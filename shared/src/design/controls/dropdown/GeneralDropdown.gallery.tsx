import { Copy, Pencil, Trash2 } from 'lucide-react';
import { useRef, useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralPopover } from '../popover';
import { GeneralPressable } from '../pressable';
import { GeneralDropdownEmpty } from './GeneralDropdownEmpty';
import { GeneralDropdownItem } from './GeneralDropdownItem';
import { GeneralDropdownPanel } from './GeneralDropdownPanel';
import { useDropdownKeyboard } from './useDropdownKeyboard';

const ACTIONS = [
  { label: '重命名', Icon: Pencil },
  { label: '复制链接', Icon: Copy },
  { label: '删除', Icon: Trash2 },
];

function Menu() {
  const [open, setOpen] = useState(false);
  const [last, setLast] = useState('还没有选择');
  const list = useRef<HTMLDivElement>(null);
  const commit = (index: number) => {
    setLast(ACTIONS[index]?.label ?? '');
    setOpen(false);
  };
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: ACTIONS.length,
    onOpenChange: setOpen,
    onCommit: commit,
    listRef: list,
  });
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={setOpen}
      placement="bottom-start"
      triggerStyle={{ width: 'fit-content' }}
      contentStyle={{ width: 180 }}
      content={
        <GeneralDropdownPanel role="menu" ariaLabel="更多操作" listRef={list} id={keyboard.listId}>
          {ACTIONS.map(({ label, Icon }, index) => (
            <GeneralDropdownItem
              key={label}
              id={keyboard.getOptionId(index)}
              label={label}
              leading={<Icon size={16} aria-hidden />}
              active={index === keyboard.activeIndex}
              onLayout={keyboard.registerItemLayout(index)}
              onPress={() => commit(index)}
            />
          ))}
        </GeneralDropdownPanel>
      }
    >
      <GeneralPressable
        style={{ padding: '7px 12px', border: '1px solid var(--c-border-1)', borderRadius: 8 }}
        onPress={keyboard.handleTriggerPress}
        webDomProps={{
          'aria-haspopup': 'menu',
          'aria-expanded': open,
          'aria-activedescendant': keyboard.activeOptionId,
          onKeyDown: keyboard.handleTriggerKeyDown,
        }}
      >
        更多操作（{last}）
      </GeneralPressable>
    </GeneralPopover>
  );
}

const gallery: GalleryEntry = {
  title: '下拉列表',
  states: {
    菜单: () => <Menu />,
    单选行: (
      <GeneralDropdownPanel ariaLabel="单选">
        <GeneralDropdownItem label="普通" />
        <GeneralDropdownItem label="键盘所在" active />
        <GeneralDropdownItem label="已选" selected />
        <GeneralDropdownItem label="已选且键盘所在" selected active />
        <GeneralDropdownItem label="停用" disabled />
      </GeneralDropdownPanel>
    ),
    多选行: (
      <GeneralDropdownPanel ariaLabel="多选" multiple>
        <GeneralDropdownItem multiple label="德国" note="1,204 家" />
        <GeneralDropdownItem multiple selected label="荷兰" note="318 家" />
        <GeneralDropdownItem multiple label="波兰" description="近 12 个月有进口记录" />
      </GeneralDropdownPanel>
    ),
    空列表: (
      <GeneralDropdownPanel ariaLabel="空">
        <GeneralDropdownEmpty />
      </GeneralDropdownPanel>
    ),
  },
};
export default gallery;
