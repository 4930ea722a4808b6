/*
 * Shows the horizontal scroll view with round buttons, with faded edges and with a short row of
 * cells, and a folder tab joined to its panel. The view does not lay out its children in a row by
 * itself, so each state passes `display: 'flex'` for the content.
 */
import type { GalleryEntry } from '../../gallery-entry';
import { FolderTabCurveShell } from './FolderTabCurveShell';
import { GeneralHorizontalScrollView } from './GeneralHorizontalScrollView';

/**
 * The months start over after 12: index 11 gives 2024-12, and index 12 gives 2024-01 again.
 */
const cells = Array.from({ length: 16 }, (_, index) => (
  <div
    key={index}
    style={{
      width: 150,
      padding: '28px 12px',
      borderRight: '1px solid var(--c-border-1)',
      background: 'var(--c-bg-2)',
    }}
  >
    2024-{String((index % 12) + 1).padStart(2, '0')}
  </div>
));
/**
 * The selected tab adds the panel's background to this style. `tabColor` must be the same color,
 * so that tab, curves and panel look like one shape.
 */
const tab = { padding: '8px 18px', borderRadius: '8px 8px 0 0' };

export default {
  title: '横向滚动与标签页',
  wide: true,
  states: {
    按钮居中: (
      <GeneralHorizontalScrollView stickyButtons={false} contentContainerStyle={{ display: 'flex' }}>
        {cells}
      </GeneralHorizontalScrollView>
    ),
    边缘淡出: (
      <GeneralHorizontalScrollView fadesOut contentContainerStyle={{ display: 'flex' }}>
        {cells}
      </GeneralHorizontalScrollView>
    ),
    内容不宽: (
      <GeneralHorizontalScrollView contentContainerStyle={{ display: 'flex' }}>
        {cells.slice(0, 3)}
      </GeneralHorizontalScrollView>
    ),
    文件夹标签: (
      <div>
        <div style={{ display: 'flex', paddingLeft: 16 }}>
          <div style={tab}>全部</div>
          <FolderTabCurveShell tabColor="var(--c-bg-3)">
            <div style={{ ...tab, background: 'var(--c-bg-3)', fontWeight: 500 }}>重点客户</div>
          </FolderTabCurveShell>
          <div style={tab}>已联系</div>
        </div>
        <div style={{ height: 60, borderRadius: 8, background: 'var(--c-bg-3)' }} />
      </div>
    ),
  },
} satisfies GalleryEntry;
