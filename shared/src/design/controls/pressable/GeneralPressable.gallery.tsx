/*
 * Lists the gallery states of `GeneralPressable`. Most come from one helper that varies a prop on
 * a shared box; the last two are written out, because they need a children function or state of
 * their own.
 */
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { GeneralPressable, type PressableProps } from './GeneralPressable';

const box = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  padding: '10px 14px',
  border: '1px solid var(--c-border-1)',
  borderRadius: 8,
};
/**
 * The empty `onPress` matters: without it, the box would be neither a button nor a tab stop.
 * `props` come last, so that a state can override the shared ones.
 */
const show = (text: string, props: Partial<PressableProps> = {}) => (
  <GeneralPressable onPress={() => {}} style={box} {...props}>
    {text}
  </GeneralPressable>
);

export default {
  title: '可按区域',
  states: {
    着色: show('悬停时着色'),
    变淡: show('悬停时变淡', { hoverType: 'opacity' }),
    投影: show('悬停时投影', { hoverType: 'shadow' }),
    禁用: show('不可用', { disabled: true }),
    无悬停: show('没有悬停效果', { hoverEnabled: false }),
    内圈焦点: show('内圈焦点', { focusRing: 'inset' }),
    // `pressed` is tested first, because the pointer also hovers over the box during a mouse
    // press.
    按状态画内容: () => (
      <GeneralPressable onPress={() => {}} style={box} hoverStyle={{ color: 'var(--c-brand-1)' }}>
        {({ hovered, pressed, focused }) =>
          pressed ? '按下' : hovered ? '悬停' : focused ? '聚焦' : '移动鼠标试试'
        }
      </GeneralPressable>
    ),
    // Pressing the icon leaves the text at "按下了删除": the inner pressable stops the click before the
    // card's handler can overwrite it.
    互相嵌套: function Nested() {
      const [pressed, setPressed] = useState('尚未按下');
      return (
        <GeneralPressable style={box} onPress={() => setPressed('按下了卡片')}>
          {pressed}
          <GeneralPressable
            accessibilityLabel="删除"
            style={{ padding: 4, borderRadius: 6 }}
            onPress={() => setPressed('按下了删除')}
          >
            <Trash2 size={16} aria-hidden style={{ display: 'block' }} />
          </GeneralPressable>
        </GeneralPressable>
      );
    },
  },
} satisfies GalleryEntry;
