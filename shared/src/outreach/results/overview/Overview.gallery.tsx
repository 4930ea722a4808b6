import type { GalleryEntry } from '@/design/gallery-entry';
import { OutreachOverviewCompanyFitSection } from './OutreachOverviewCompanyFitSection';
import { OutreachOverviewEntryPointsSection } from './OutreachOverviewEntryPointsSection';
import { OutreachOverviewFunnelSection } from './OutreachOverviewFunnelSection';
import { OutreachOverviewKeyContactsSection } from './OutreachOverviewKeyContactsSection';
import { OutreachOverviewProgressSection } from './OutreachOverviewProgressSection';
import { OutreachOverviewTakeoverCard } from './OutreachOverviewTakeoverCard';

const nothing = () => undefined;
const todoActions = { onPressPendingHandoff: nothing, onPressPaused: nothing, onPressBounced: nothing };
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

const mail = {
  channel: 'email',
  channel_label: '邮件',
  action: 'email.send_mail',
  action_label: '发送邮件',
  contact_name: anna.name,
  contact_title: anna.title,
  contact_email: anna.email,
  full_text: '<p>Hi Anna,</p><p>may I send you two samples?</p>',
};
const yesterday = { day_date: '2026-03-03', day_number: 1, is_past: true, day_status: 'completed' };
const today = { day_date: '2026-03-04', day_number: 2, is_today: true, day_status: 'in_progress' };
const steps = [
  { ...mail, ...yesterday, day_title: '首次联系', state: 'read', open_count: 3, email_record_id: 1 },
  {
    ...mail,
    ...today,
    step_key: 'a',
    workflow_id: 'm',
    title: 'Samples?',
    state: 'failed',
    state_label: '发送失败',
  },
  {
    ...mail,
    ...today,
    direction: 'inbound',
    title: 'Re: Samples?',
    state: 'responded',
    state_label: '已回复',
  },
  { ...mail, day_date: '2026-03-09', title: 'One last note', state: 'planned', state_label: '已计划' },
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
        {...todoActions}
        onOpenEmailRecords={nothing}
      />
    ),
    '进展，很窄': (
      <div style={{ width: 420 }}>
        <OutreachOverviewFunnelSection
          funnel={{ sent: 0, opened: 0, replied: 0, open_rate: 0, reply_rate: 0 }}
          {...todoActions}
        />
      </div>
    ),
    关键联系人: <OutreachOverviewKeyContactsSection contacts={contacts} onRevise={nothing} />,
    没有联系人: <OutreachOverviewKeyContactsSection contacts={{ discarded_note: '没有排除任何联系人' }} />,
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
    每天的进展: (
      <OutreachOverviewProgressSection
        progress={{ summary_line: '共 4 封邮件', steps }}
        keyContacts={contacts}
        onRevise={nothing}
        onEdit={nothing}
        onResend={nothing}
        onOpenEmailRecords={nothing}
      />
    ),
    还没有进展: <OutreachOverviewProgressSection progress={null} keyContacts={null} />,
    客户已回复: (
      <OutreachOverviewTakeoverCard
        card={{
          title: '客户已回复，建议由你接管',
          intent_label: '询问价格',
          contact_name: anna.name,
          contact_title: anna.title,
          contact_email: anna.email,
          sequence_label: '第 2 封',
          received_local_label: '03-04 09:30',
          reply_text: 'Could you tell me your price for 500 pieces?',
          reply_translation: '500 件的单价是多少？',
          requirements: ['500 件的单价', '交期'],
          can_takeover: true,
          email_thread_count: 3,
        }}
        onTakeover={nothing}
        onCopyEmail={nothing}
        onOpenEmailRecords={nothing}
      />
    ),
    没有结论: <OutreachOverviewCompanyFitSection fit={null} />,
  },
} satisfies GalleryEntry;
