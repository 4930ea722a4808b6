import { Building2, FileText, Globe } from 'lucide-react';
import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { TabStrip, type TabStripItem } from './TabStrip';

const TABS: TabStripItem[] = [
  { key: 'list', label: '德国 LED 灯具进口商', icon: <Building2 size={16} />, pinned: true, closable: false },
  { key: 'one', label: 'Nordwind Handels GmbH', activeTextColor: '#fc83bc' },
  { key: 'report', label: '德国灯具市场分析', icon: <FileText size={16} />, activeTextColor: '#7fceff' },
  { key: 'customs', label: '海关数据', icon: <Globe size={16} /> },
  { key: 'two', label: 'Silberbach Import GmbH' },
];

function Live({ width, count }: { width: number; count: number }) {
  const [tabs, setTabs] = useState(TABS.slice(0, count));
  const [active, setActive] = useState('one');
  return (
    <div style={{ width, border: '1px solid var(--c-border-1)' }}>
      <TabStrip
        tabs={tabs}
        activeKey={active}
        label="打开的内容"
        onSelect={setActive}
        onCloseTab={(closed) => setTabs(tabs.filter((tab) => tab !== closed))}
        onClose={() => setTabs(TABS)}
      />
      <div style={{ height: 80, padding: 16, background: 'var(--c-bg-1)' }}>{active}</div>
    </div>
  );
}

export default {
  title: '可关闭的标签页',
  wide: true,
  states: {
    放得下: () => <Live width={560} count={3} />,
    放不下: () => <Live width={420} count={5} />,
    很窄: () => <Live width={300} count={5} />,
  },
} satisfies GalleryEntry;
