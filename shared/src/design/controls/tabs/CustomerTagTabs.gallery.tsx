import type { GalleryEntry } from '../../gallery-entry';
import { LoadingComponent } from '../loading';
import { CustomerTagTabs } from './CustomerTagTabs';

const TABS = [
  { key: 'a', label: 'Nordwind Leuchten GmbH', content: <p style={{ padding: 16 }}>公司资料</p> },
  {
    key: 'b',
    label: '德国灯具市场分析',
    content: <LoadingComponent isModal={false} displayText="报告加载中..." />,
  },
  { key: 'c', label: 'Casa Brillante S.L.', content: <p style={{ padding: 16 }}>公司资料</p> },
];

export default {
  title: '带标签页的面板',
  wide: 'half',
  states: {
    有内容: (
      <div style={{ height: 240, border: '1px solid var(--c-border-1)' }}>
        <CustomerTagTabs defaultTabs={TABS} onClose={() => {}} />
      </div>
    ),
    没有标签页: (
      <div style={{ height: 240, border: '1px solid var(--c-border-1)' }}>
        <CustomerTagTabs onClose={() => {}} />
      </div>
    ),
  },
} satisfies GalleryEntry;
