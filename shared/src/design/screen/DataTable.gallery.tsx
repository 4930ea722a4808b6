/*
 * Fills a `DataTable` with example companies for the gallery, in the states that `inEveryState`
 * builds and in a narrow frame. Pressing a row stores its id, which goes back to the table as the
 * selected key.
 */
import { useState } from 'react';
import type { GalleryEntry } from '../gallery-entry';
import { ContentCard } from './ContentCard';
import { DataTable, type TableColumn } from './DataTable';
import { COMPANIES, type ExampleCompany } from './example-companies';
import { inEveryState } from './in-every-state';

/**
 * Titles double as React keys in the header and in each row, so no two may be equal.
 */
const COLUMNS: readonly TableColumn<ExampleCompany>[] = [
  { title: '公司', width: 200, grows: true, cell: ({ name }) => name },
  { title: '金额（$）', width: 90, isRight: true, cell: ({ worth }) => worth.toLocaleString('en') },
  { title: '进口记录', width: 70, isRight: true, cell: ({ imports }) => imports },
  { title: '地区', width: 130, cell: ({ place }) => place },
  { title: '行业', width: 180, grows: true, cell: ({ industry }) => industry },
  { title: '联系人', width: 110, cell: ({ contact }) => contact || '—' },
  { title: '更新时间', width: 80, cell: ({ seen }) => seen },
];

function Companies({ companies }: { companies: readonly ExampleCompany[] }) {
  // Undefined until a row is opened, so no row starts out selected.
  const [open, setOpen] = useState<number>();
  return (
    <DataTable
      label="潜客"
      columns={COLUMNS}
      rows={companies}
      keyOf={({ id }) => id}
      selected={open}
      onOpen={({ id }) => setOpen(id)}
    />
  );
}

/**
 * The narrow state forces scrolling: widths of 860 px, six gaps of 16 px and 28 px of padding need
 * 984 px, but the frame has 480.
 */
export default {
  title: '表格',
  wide: true,
  states: {
    ...inEveryState(
      '潜客',
      COMPANIES,
      (companies) => <Companies companies={companies} />,
      (content) => <ContentCard holdsRows>{content}</ContentCard>,
    ),
    窄处: (
      <div style={{ width: 480 }}>
        <ContentCard holdsRows>
          <Companies companies={COMPANIES} />
        </ContentCard>
      </div>
    ),
  },
} satisfies GalleryEntry;
