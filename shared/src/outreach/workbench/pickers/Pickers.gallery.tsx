import { useState } from 'react';
import { Button } from '@/design/controls/button';
import type { GalleryEntry } from '@/design/gallery-entry';
import { EXAMPLE_MEMBERS } from '../example-members';
import { EMPTY_OUTREACH_POOL_FILTER } from '../model/pool-filter';
import { OutreachPoolFilterModal } from './OutreachPoolFilterModal';

const TAGS = [
  { id: 1, name: '重点客户', color: '#FC83BC', tag_type: 'system' },
  { id: 2, name: '广交会 2025 春季展台名片', color: null, tag_type: 'custom' },
];

function Filter() {
  const [filter, setFilter] = useState({ ...EMPTY_OUTREACH_POOL_FILTER, poolStatuses: ['pending_approval'] });
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>筛选</Button>
      {isOpen ? (
        <OutreachPoolFilterModal
          onClose={() => setOpen(false)}
          initialCriteria={filter}
          onApply={setFilter}
          filterOptionMembers={Object.values(EXAMPLE_MEMBERS)}
          availableTags={TAGS}
          resultCount={12}
        />
      ) : null}
    </>
  );
}

export default { title: '触达池筛选', states: { 筛选: Filter } } satisfies GalleryEntry;
