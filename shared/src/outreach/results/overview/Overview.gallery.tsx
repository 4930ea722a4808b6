import type { GalleryEntry } from '@/design/gallery-entry';
import { OutreachOverviewCompanyFitSection } from './CompanyFit';
import { OutreachOverviewEntryPointsSection } from './EntryPoints';
import { OutreachOverviewFunnelSection } from './Funnel';
import { OutreachOverviewKeyContactsSection } from './KeyContacts';

const nothing = () => undefined;
const anna = { name: 'Anna Weber', title: '采购经理', email: 'anna.weber@nordwind-leuchten.example' };
const rates = { open_rate: 33.3, reply_rate: 8.3 };
const contacts = {
  intro: '先联系负责灯具品类的采购，再抄送老板。',
  contacts: [
    {
      ...anna,
      contact_id: '1',
      tier: '首选',
      email_status: 'valid',
      play: '以样品切入，附上 CE 证书。',
      highlight: true,
    },
    { contact_id: '2', tier: '次选', name: 'Jonas Brandt', play: '三天后跟进。' },
    {
      contact_id: '3',
      tier: '备选',
      title: 'Geschäftsführer der Internationalen Handelsgesellschaft für Leuchten',
    },
  ],
  discarded: [{ contact_id: '4', name: 'Mia Koch', title: '人事', reason: '与采购无关。' }],
};
const points = [
  {
    index: 1,
    headline: '春季上新',
    primary: true,
    when: '首封邮件',
    body: '对方三月上新灯具，正在找供应商。',
  },
  { index: 2, headline: '替换供应商', body: '现有供应商交期延误。' },
];

export default {
  title: '触达概览',
  wide: 'half',
  states: {
    进展: (
      <OutreachOverviewFunnelSection
        funnel={{
          sent: 12,
          opened: 4,
          replied: 1,
          ...rates,
          todos: { pending_handoff: 1 },
          hint: '下一封将于明天发出。',
        }}
        onPressPendingHandoff={nothing}
        onOpenEmailRecords={nothing}
      />
    ),
    '进展，很窄': (
      <div style={{ width: 420 }}>
        <OutreachOverviewFunnelSection
          funnel={{ sent: 0, opened: 0, replied: 0, open_rate: 0, reply_rate: 0 }}
        />
      </div>
    ),
    关键联系人: <OutreachOverviewKeyContactsSection contacts={contacts} onRevise={nothing} />,
    没有联系人: <OutreachOverviewKeyContactsSection contacts={{ discarded_note: '全部联系人都已入选。' }} />,
    切入点: <OutreachOverviewEntryPointsSection points={points} onRevise={nothing} reviseDisabled />,
    公司适配: (
      <OutreachOverviewCompanyFitSection
        fit={{
          summary: '主营室内照明批发，与画像高度相符。',
          tags: [
            { label: '有进口记录', tone: 'positive' },
            { label: '规模偏小', tone: 'warning' },
            { label: '德国' },
          ],
        }}
      />
    ),
    没有结论: <OutreachOverviewCompanyFitSection fit={null} />,
  },
} satisfies GalleryEntry;
