import type { GalleryEntry } from '@/design/gallery-entry';
import type { ProspectCompany } from '../data/company';
import { CompanyDialogsProvider } from '../grouping/CompanyDialogs';
import { exampleCompanies, Stage } from './example-lists';
import { CompanyBasicCard } from './CompanyBasicCard';
import { CompanyGeneratingSkeletonCard } from './CompanyGeneratingSkeletonCard';
import type { CompanyBasicCardProps } from './props';

const [plain, full] = exampleCompanies(2, {
  tags: [
    { id: 1, name: '已寄样', color: '2E9D63' },
    { id: 2, name: '广交会认识' },
  ],
}) as [ProspectCompany, ProspectCompany];
const reachable: ProspectCompany = {
  ...full,
  acquisition_role: 'extra',
  outreach_agent: { id: 3, name: '欧洲灯具开发' },
  sea_groups: [{ id: 1, name: '欧洲' }],
  trade_presence: [{ data_source: '全球', total: 1284 }],
  key_contact: [
    {
      name: 'Marisol Ortega',
      title: 'Jefa de compras',
      email: 'm@casa.example',
      email_status: 'valid',
      phone: '+34 600 555 010',
      whatsapp: '+34 600 555 010',
      linkedin: 'https://people.example/marisol',
    },
    { name: 'Iker', title: 'Ventas', email: 'i@casa.example' },
    { name: 'Nuria Benet', title: 'Dirección general', phone: '+34 600 555 011' },
    { name: 'Somebody Else' },
  ],
};
const nothing = () => undefined;

const at = (width: number, height: number, ...rows: Partial<CompanyBasicCardProps>[]) => (
  <Stage width={width} height={height} state={{ selectedCompanyIds: [plain.id] }}>
    <CompanyDialogsProvider>
      <div style={{ display: 'grid', gap: 12, padding: 12 }}>
        {rows.map((row, place) => (
          // oxlint-disable-next-line react/no-array-index-key -- examples stay where they are
          <CompanyBasicCard key={place} company={reachable} onOpenDetail={nothing} {...row} />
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
  { company: plain, selectionMode: true },
  { selectionMode: true, selectionBlockReason: '已在智能触达池中' },
  { presentAsDeleted: true, lifecycleAction: restore },
  { readOnly: true },
];

export default {
  title: '潜客行',
  wide: true,
  states: {
    完整: at(1120, 880, ...each),
    较窄: at(720, 1330, ...each),
    紧凑: at(480, 680, ...each.map((row) => ({ ...row, dense: true }))),
    正在发现: <CompanyGeneratingSkeletonCard />,
  },
} satisfies GalleryEntry;
