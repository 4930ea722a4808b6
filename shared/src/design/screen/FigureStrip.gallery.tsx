/*
 * Shows the figure strip with values, with zeros, and with values that are still unknown, the last
 * both alone and below a failure notice.
 */
import { LoadFailure } from '../controls/loading';
import type { GalleryEntry } from '../gallery-entry';
import { FigureStrip } from './FigureStrip';

/**
 * An undefined value appears as "—" without its unit. The state without data replaces it with 0,
 * which is a known value and so keeps the unit.
 */
const unknown = ['已发送', '已打开', '已回复', '退信'].map((label) => ({
  label,
  value: undefined,
  unit: '封',
}));

export default {
  title: '数字',
  wide: true,
  states: {
    有内容: (
      <FigureStrip
        figures={[
          { label: '已发送', value: '1,286', unit: '封' },
          { label: '已打开', value: 418, unit: '封' },
          { label: '已回复', value: 37, unit: '封' },
          { label: '退信', value: '0.8', unit: '%' },
        ]}
      />
    ),
    还没有数据: <FigureStrip figures={unknown.map((figure) => ({ ...figure, value: 0 }))} />,
    加载中: <FigureStrip figures={unknown} />,
    加载失败: (
      <>
        <LoadFailure text="发送数据加载失败" onRetry={() => {}} />
        <FigureStrip figures={unknown} />
      </>
    ),
  },
} satisfies GalleryEntry;
