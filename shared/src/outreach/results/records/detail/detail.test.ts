import { expect, test } from 'vitest';
import { mailToText } from '@/design/mail-html/sanitize';
import type { OutreachEmailRecord } from '../../../model/email-record';
import { formatContextLine, buildStatusChips } from './header-facts';
import { resolveReplySource } from './reply-source';

const year = new Date().getFullYear();
const sent_at = `${year}-03-04T01:30:00Z`;
const mail = { record_id: 1, agent_id: 21, company_basic_id: 7, sent_at };
const later = `${year}-03-04T17:00:00Z`;
const replies = [1, 2, 3].map((event_id) => ({ event_id, received_at: later }));

test.each<[string, Partial<OutreachEmailRecord>, string[]]>([
  ['delivered', { opened_count: 0, events: [] }, ['已送达 03-04 09:30']],
  [
    'opened before it bounced',
    { bounced: true, bounced_at: later, opened_count: 1, status: 'bounced' },
    ['已发送 03-04 09:30', '退信 03-05 01:00'],
  ],
  ['failed', { status: 'failed', opened_count: 1 }, ['发送失败 03-04 09:30']],
  [
    'answered three times',
    { replied: true, opened_count: 2, last_opened_at: later, replies },
    ['已送达 03-04 09:30', '已打开 2 次 · 最近 03-05 01:00', '已回复 3 次 · 最近 03-05 01:00'],
  ],
])('the header shows in Beijing time that a mail was %s', (_, more, chips) =>
  expect(buildStatusChips({ ...mail, ...more }).map(({ text }) => text)).toEqual(chips),
);

test.each<[Partial<OutreachEmailRecord>, string]>([
  [{ sequence_no: 0 }, ''],
  [
    { sequence_no: 2, agent_name: 'Luna', sent_at_local: '2025-03-03T20:30:15' },
    '第 2 封 · Luna · 客户当地 2025-03-03 20:30',
  ],
  [{ sent_timezone: 'America/New_York' }, `客户当地 ${year}-03-03 20:30`],
  [{ sent_timezone: 'Mars/Olympus' }, ''],
])('formats the context %j as %j', (more, line) =>
  expect(formatContextLine({ ...mail, ...more })).toBe(line),
);

test.each([
  ['its HTML', '<p>Yes</p>', 'Yes', '<p>Yes</p>'],
  ['its HTML if all letters are encoded', '<p>&#1044;&#x430;</p>', '', '<p>&#1044;&#x430;</p>'],
  [
    'its text if the HTML shows nothing',
    '<!-- a --><style>p{color:red}</style><p>&nbsp;&zwnj;&#8203;&#847;</p><img src="x"',
    ' Yes ',
    'Yes',
  ],
  ['its preview if there is nothing else', '<script>let a', '', 'the beginning'],
])('a reply shows %s', (_, body_html, body_text, source) =>
  expect(resolveReplySource({ event_id: 1, body_html, body_text, preview: ' the beginning ' })).toBe(source),
);

test('a reply of many brackets does not freeze the window', () => {
  const body_html = `<p>Yes</p>${'<'.repeat(300_000)}>`;
  const begin = process.cpuUsage();
  mailToText(resolveReplySource({ event_id: 1, body_html }));
  expect(process.cpuUsage(begin).user / 1000).toBeLessThan(2000);
});
