import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import type { OutreachEmailRecord } from '../../model/email-record';
import { formatRate, formatUnreadReplyHint, resolveHiddenUnreadReplyCount } from './counts';
import { dedupeEmailRecords, groupEmailRecords } from './groups';
import { resolveEmailRecordLatestAction } from './latest-action';
import { formatEmailRecordDayLabel, formatEmailRecordTime, localDayKey } from './time';
import { buildEmailSessionTimelineNodes, type TimelineOrder } from './timeline';

beforeEach(() => void vi.stubEnv('TZ', 'Asia/Shanghai'));
afterEach(() => void vi.unstubAllEnvs());

const mail = (more: Partial<OutreachEmailRecord> = {}): OutreachEmailRecord => ({
  record_id: 1,
  agent_id: 21,
  company_basic_id: 7,
  ...more,
});
const at = (minute: number) => `2025-03-04T02:${String(minute).padStart(2, '0')}:00Z`;

test.each([
  ['2025-03-03T17:05:00Z', '03-04 01:05'],
  ['2024-12-31T15:05:00Z', '2024-12-31 23:05'],
  ['2025-99-04T09:30:00', '99-04 09:30'],
  ['', ''],
])('formats the time %j as %j', (time, text) =>
  expect(formatEmailRecordTime(time, new Date('2025-06-01T00:00:00Z'))).toBe(text),
);

test.each([
  ['2025-03-05', '今天'],
  ['2025-03-04', '昨天'],
  ['2025-03-03', '3月3日 周一'],
  ['2025-03', '2025-03'],
  ['', '未知日期'],
])('formats the day %j as %j', (day, label) => {
  // Early in the morning in Shanghai it is still yesterday in London.
  const now = new Date('2025-03-04T17:00:00Z');
  expect(localDayKey(now)).toBe('2025-03-05');
  expect(formatEmailRecordDayLabel(day, now)).toBe(label);
});

test.each<[string, Partial<OutreachEmailRecord>, object]>([
  ['empty record', {}, { at: null, label: '已发送', kind: 'sent' }],
  [
    'opened at the time of sending',
    { sent_at: at(0), opened_count: 1, last_opened_at: at(0) },
    { kind: 'opened' },
  ],
  ['a time of opening, but no openings', { sent_at: at(0), last_opened_at: at(9) }, { kind: 'sent' }],
  [
    'the last of several replies',
    { sent_at: at(0), replies: [{ event_id: 1, received_at: at(9) }], replied_at: at(5) },
    { at: at(9), label: '已回复' },
  ],
  ['failed and bounced', { sent_at: at(0), bounced_at: at(0), step_status: 'failed' }, { label: '发送失败' }],
  [
    "the service's label, with the rest derived",
    { sent_at: at(0), latest_action_label: '已转交' },
    { at: at(0), label: '已转交', kind: 'sent' },
  ],
])('latest action: %s', (_, record, action) =>
  expect(resolveEmailRecordLatestAction(mail(record))).toMatchObject(action),
);

const describeNodes = (record: Partial<OutreachEmailRecord>, order: TimelineOrder) =>
  buildEmailSessionTimelineNodes(mail(record), order).map((node) =>
    [node.id, 'title' in node ? node.title : '', 'isUnread' in node && node.isUnread ? 'unread' : '']
      .filter(Boolean)
      .join(' '),
  );
describe("a mail's timeline", () => {
  const opens = [5, 0, 6, 3].map((minute) => ({ type: 'mail_opened', at: at(minute) }));
  const replies = [10, null, 30].map((event_id) => ({ event_id, received_at: at(20) }));

  test.each<[string, Partial<OutreachEmailRecord>, TimelineOrder, string[]]>([
    ['without times', {}, 'desc', ['outbound 开发信原文']],
    [
      'counts openings within five minutes as one',
      { sent_at: at(0), opened_count: 4, events: [...opens, { type: 'mail_clicked', at: at(40) }] },
      'desc',
      ['opened 客户查看邮件（累计 2 次）', 'outbound 开发信原文'],
    ],
    [
      'openings without events',
      { sent_at: at(0), opened_count: 3 },
      'asc',
      ['outbound 开发信原文', 'opened 客户查看邮件（累计 3 次）'],
    ],
    [
      'only the last reply is unread',
      { sent_at: at(0), replied: true, reply_unread: true, replies },
      'desc',
      ['reply-2 客户回复 unread', 'reply-1 客户回复', 'reply-0 客户回复', 'outbound 开发信原文'],
    ],
    [
      'a single reply at the time of sending',
      { sent_at: at(0), replied: true, replied_at: at(0), reply_event_id: 8, is_auto_reply: true },
      'asc',
      ['outbound 开发信原文', 'reply-0 客户自动回复'],
    ],
    ['ignores replies of a mail that is not marked as replied', { replies }, 'asc', ['outbound 开发信原文']],
    [
      'failed and bounced',
      { sent_at: at(0), step_status: 'failed', bounced: true },
      'asc',
      ['outbound 开发信原文', 'failed', 'bounced'],
    ],
  ])('%s', (_, record, order, nodes) => expect(describeNodes(record, order)).toEqual(nodes));
});

it('groups mails by day without duplicates', () => {
  const list = [
    mail({ record_id: 1, latest_action_local_date: '2025-03-04' }),
    mail({ record_id: 2 }),
    mail({ record_id: 3, sent_at: at(0) }),
    mail({ record_id: 1, latest_action_local_date: '2025-03-04' }),
    mail({ record_id: 1, step_id: 9, sent_local_date: '2025-03-01' }),
    // The row shows 4 March, although the service's date is the fifth.
    mail({ record_id: 4, sent_at: '2025-03-04T12:00:00Z', latest_action_local_date: '2025-03-05' }),
  ];
  const groups = groupEmailRecords(dedupeEmailRecords(list));
  expect(groups.map(({ date, items }) => [date, items.length])).toEqual([
    ['2025-03-04', 3],
    ['', 1],
    ['2025-03-01', 1],
  ]);
});

test.each([
  [Number.NaN, '0%'],
  [undefined, '0%'],
  [0.5, '50%'],
  [0.1234, '12.3%'],
  // 0.07 * 100 is slightly more than 7.
  [0.07, '7.0%'],
  [1, '100%'],
])('formats the rate %j as %j', (rate, text) => expect(formatRate(rate)).toBe(text));

test.each([
  [-2, '0 条未读回复'],
  [2.7, '2 条未读回复'],
  [Number.NaN, '0 条未读回复'],
])('formats %j unread replies as %j', (count, text) => expect(formatUnreadReplyHint(count)).toBe(text));

it('counts hidden unread replies only while none is visible', () => {
  expect(resolveHiddenUnreadReplyCount(0, 5)).toBe(5);
  expect(resolveHiddenUnreadReplyCount(2, 5)).toBe(0);
});
