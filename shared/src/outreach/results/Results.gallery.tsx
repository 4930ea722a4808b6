import type { GalleryEntry } from '@/design/gallery-entry';
import type { OutreachEmailRecord } from '../model/email-record';
import { TimingCard } from './dashboard/TimingCard';
import { TrendCard } from './dashboard/TrendCard';
import { EmailRecordStatusPill } from './record/EmailRecordStatusPill';
import { EmailRecordDetail } from './records/detail/EmailRecordDetail';

const nothing = () => undefined;
const record: OutreachEmailRecord = {
  record_id: 1,
  agent_id: 21,
  company_basic_id: 7,
  company_name: 'Internationale Handelsgesellschaft für Leuchten und Gartenmöbel Nordwind mbH & Co. KG',
  subject: 'How a wholesaler near you shortened its lead time from 75 to 42 days, and what it changed',
  status: 'replied',
  status_label: '已回复',
  contact_email: 'einkauf@internationale-handelsgesellschaft-nordwind.example',
  sent_at: '2026-12-01T01:30:00Z',
  sent_timezone: 'Europe/Berlin',
  replied: true,
  replied_at: '2026-12-02T08:00:00Z',
  reply_unread: true,
  replies: [{ event_id: 1, body_text: 'Please call me.\nAnna <anna@nordwind.example>' }],
};
const show = (more: Partial<Parameters<typeof EmailRecordDetail>[0]>) => (
  <div style={{ height: 560 }}>
    <EmailRecordDetail
      record={null}
      loading={false}
      error={null}
      compact
      onBack={nothing}
      onOpenCompany={nothing}
      onRetry={nothing}
      {...more}
    />
  </div>
);
const month = Array.from({ length: 30 }, (_, day) => day);
const trend = {
  grain: 'day',
  labels: month.map((day) => `12-${String(day + 1).padStart(2, '0')}`),
  sent: month.map((day) => (day * 7) % 12),
  open_rate: month.map((day) => ((day * 3) % 10) / 20),
  reply_rate: month.map((day) => (day % 5) / 40),
};

export default {
  title: '触达结果',
  wide: 'half',
  states: {
    邮件状态: (
      <>
        {['delivered', 'opened', 'replied', 'bounced', 'failed', 'unread'].map((status) => (
          <EmailRecordStatusPill key={status} status={status} label={status} />
        ))}
        <EmailRecordStatusPill status="unread" label="未读回复" variant="solid" dot />
      </>
    ),
    '一封邮件，名字很长': show({ record }),
    加载中: show({ loading: true }),
    没有加载出来: show({ error: '网络异常，请稍后重试' }),
    没有选择: show({ compact: false }),
    趋势: <TrendCard trend={trend} periodLabel="本月" grain="day" onGrainChange={nothing} />,
    没有趋势: (
      <TrendCard
        trend={{ grain: 'day', labels: ['12-01'], sent: [0], open_rate: [0], reply_rate: [0] }}
        periodLabel="今天"
        grain="day"
        onGrainChange={nothing}
      />
    ),
    时效: (
      <TimingCard
        timing={{
          open_median_days: 1.2,
          reply_median_days: null,
          open_delta_days: -0.4,
          reply_delta_days: null,
          buckets: [
            { label: '0–1', open: 10, reply: 2 },
            { label: '1–3', open: 5, reply: 1 },
            { label: '3+', open: 0, reply: 0 },
          ],
        }}
      />
    ),
  },
} satisfies GalleryEntry;
