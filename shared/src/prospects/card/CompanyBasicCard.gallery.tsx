import type { GalleryEntry } from '@/design/gallery-entry';
import type { ProspectCompany } from '../data/company';
import { CompanyDialogsProvider } from '../grouping/CompanyDialogsProvider';
import { exampleCompanies, reachable, Stage } from '../examples/example-lists';
import { CompanyBasicCard } from './CompanyBasicCard';
import { CompanyGeneratingSkeletonCard } from './CompanyGeneratingSkeletonCard';
import type { CompanyBasicCardProps } from './props';

const [plain] = exampleCompanies(1, {
  tags: [
    { id: 1, name: '已寄样', color: '2E9D63' },
    { id: 2, name: '广交会认识' },
  ],
}) as [ProspectCompany];
const nothing = () => undefined;

const renderAt = (width: number, height: number, ...rows: Partial<CompanyBasicCardProps>[]) => (
  <Stage width={width} height={height} state={{ selectedCompanyIds: [plain.id] }}>
    <CompanyDialogsProvider>
      <div style={{ display: 'grid', gap: 12, padding: 12 }}>
        {rows.map((row, index) => (
          <CompanyBasicCard key={index} company={reachable} onOpenDetail={nothing} {...row} />
        ))}
      </div>
    </CompanyDialogsProvider>
  </Stage>
);
const restore = { kind: 'restore', onPress: nothing } as const;
const trash = { kind: 'trash', onPress: nothing } as const;
const each: Partial<CompanyBasicCardProps>[] = [
  { lifecycleAction: trash },
  { company: plain },
  { company: plain, selectionMode: true, selectOnCardPress: true },
  { selectionMode: true, selectOnCardPress: true, selectionBlockReason: '已在智能触达池中' },
  { presentAsDeleted: true, lifecycleAction: restore },
  { readOnly: true },
];

export default {
  title: '潜客行',
  wide: true,
  states: {
    完整: renderAt(1120, 880, ...each),
    较窄: renderAt(720, 1330, ...each),
    紧凑: renderAt(480, 680, ...each.map((row) => ({ ...row, dense: true }))),
    正在发现: <CompanyGeneratingSkeletonCard />,
  },
} satisfies GalleryEntry;
