import { useState, type ComponentType } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { ProspectTag } from '../../data/tag';
import { Stage } from '../../examples/example-lists';
import { CustomerProspectFilterHeader } from './CustomerProspectFilterHeader';
import { CustomerProspectTagBar } from './CustomerProspectTagBar';
import type { TagSelectorProps } from './props';

const TAGS: ProspectTag[] = [
  { id: 1, name: '已询价', color: '#2F6FEB', sort_order: 1 },
  { id: 2, name: '已寄样', color: '#18A058', sort_order: 2 },
  { id: 3, name: '展会认识', sort_order: 3 },
  { id: 4, name: '在法兰克福照明展上认识、寄过样品但还没有回复报价的老客户', sort_order: 4 },
  { id: 5, name: '德国重点客户', sort_order: 5, tag_type: 'QUICK_FILTER' },
];
const COUNTS = { all: 10_000, byTagId: new Map([1, 2, 3, 5].map((id) => [id, id * 27])) };

const show = (Selector: ComponentType<TagSelectorProps>, width: number, tags = TAGS) =>
  function Shown() {
    const [active, setActive] = useState<number | null>(2);
    return (
      <Stage width={width} height={80} state={{ areTagsRead: true }}>
        <Selector
          tags={tags}
          activeFilterTagId={active}
          onSelectFilter={(id) => setActive(id === active ? null : id)}
          onPressManage={() => {}}
          tagCounts={COUNTS}
        />
      </Stage>
    );
  };

export default {
  title: '潜客标签',
  wide: true,
  states: {
    标签栏: show(CustomerProspectTagBar, 1000),
    放不下的在后面: show(CustomerProspectTagBar, 520),
    没有标签: show(CustomerProspectTagBar, 520, []),
    列表上方: show(CustomerProspectFilterHeader, 1000),
    列表很窄: show(CustomerProspectFilterHeader, 420),
  },
} satisfies GalleryEntry;
