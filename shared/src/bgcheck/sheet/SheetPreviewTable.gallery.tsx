import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { BackgroundCheckSheetRow } from '../types';
import { chooseRows, correctRow } from './rows';
import { SheetPreviewTable } from './SheetPreviewTable';

const BATCH_LIMIT = 50;
const NAMES = [
  'Nordwind Leuchten GmbH',
  'Casa Brillante S.L.',
  '宁波海天进出口有限公司',
  'Maple & Hearth Ltd.',
];
const row = (at: number): BackgroundCheckSheetRow => {
  const name = `${NAMES[at % 4]}${at < 5 ? '' : ` ${at}`}`;
  return {
    row_no: at + 1,
    company_name: name,
    domain: at % 3 ? `www.example-${at}.com` : null,
    email: at % 4 ? `einkauf@example-${at}.com` : null,
    raw_row: `${name},DE`,
    valid: true,
    duplicate: at % 9 === 7,
    likely_header: false,
    ...(at % 2
      ? {}
      : { extra: { country: '德国', industry: '照明批发', contact_name: 'Jonas Petersen', note: '' } }),
  };
};
const SOME: BackgroundCheckSheetRow[] = [
  {
    ...row(0),
    company_name: '公司名称',
    domain: '官网',
    email: '邮箱',
    raw_row: '公司名称,官网,邮箱,国家',
    likely_header: true,
    extra: {},
  },
  ...Array.from({ length: 8 }, (_, index) => row(index + 1)),
  { ...row(9), company_name: '', raw_row: ',einkauf@example-9.com,,DE', valid: false },
];

const show = (first: BackgroundCheckSheetRow[], props: { disabled?: boolean; width?: number } = {}) =>
  function Shown() {
    const [rows, setRows] = useState(first);
    const [selected, setSelected] = useState<ReadonlySet<number>>(() => chooseRows(first, BATCH_LIMIT));
    const { width, ...rest } = props;
    return (
      <div style={{ width }}>
        <SheetPreviewTable
          {...rest}
          rows={rows}
          selected={selected}
          onToggle={(rowNo) => setSelected((now) => now.symmetricDifference(new Set([rowNo])))}
          onToggleAll={(select) => setSelected(select ? chooseRows(rows, BATCH_LIMIT) : new Set())}
          onRemove={(rowNo) => setRows((now) => now.filter((entry) => entry.row_no !== rowNo))}
          onUpdate={(rowNo, change) =>
            setRows((now) => now.map((entry) => (entry.row_no === rowNo ? correctRow(entry, change) : entry)))
          }
        />
      </div>
    );
  };

export default {
  title: '背调表格预览',
  wide: true,
  states: {
    各种行: show(SOME),
    在弹窗里: show(SOME, { width: 632 }),
    在手机上: show(SOME, { width: 358 }),
    停用: show(SOME.slice(0, 3), { disabled: true }),
    空: show([]),
    一万行: show(Array.from({ length: 10_000 }, (_, index) => row(index))),
  },
} satisfies GalleryEntry;
