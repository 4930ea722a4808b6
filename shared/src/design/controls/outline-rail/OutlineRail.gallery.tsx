import { useState, type CSSProperties } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { OutlineRail } from './OutlineRail';

const show = (side: 'left' | 'right', count: number) =>
  function Shown() {
    const [active, setActive] = useState(1);
    const place: CSSProperties = {
      position: 'relative',
      display: 'grid',
      height: 260,
      background: 'var(--c-bg-2)',
    };
    return (
      <div style={place}>
        <OutlineRail
          label="目录"
          side={side}
          items={Array.from({ length: count }, (_, index) => `第 ${index + 1} 节：德国灯具市场的渠道与价格`)}
          keyOf={(title) => title}
          nameOf={(title) => title}
          activeIndex={active}
          renderPreview={(title) => <strong>{title}</strong>}
          onPress={(title) => setActive(Number(/\d+/.exec(title)?.[0]) - 1)}
        />
      </div>
    );
  };

export default {
  title: '大纲栏',
  wide: 'half',
  states: { 左侧: show('left', 6), 右侧且很长: show('right', 60) },
} satisfies GalleryEntry;
