import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { ProspectListPaginationBar } from './ProspectListPaginationBar';

const show = (first: number, totalPages: number, forceCompact = false, loading = false) =>
  function Shown() {
    const [page, setPage] = useState(first);
    return (
      <ProspectListPaginationBar
        page={page}
        totalPages={totalPages}
        totalCount={totalPages * 20 - 7}
        loading={loading}
        forceCompact={forceCompact}
        onPageChange={setPage}
      />
    );
  };

export default {
  title: '分页',
  wide: true,
  states: {
    两端都有更多: show(6, 12),
    只有一页: show(1, 1),
    加载中: show(2, 4, false, true),
    紧凑: show(2, 8, true),
  },
} satisfies GalleryEntry;
