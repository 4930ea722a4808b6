import type { Call } from '../../core/call';
import { xlsx, XLSX_TYPE } from '../../files/xlsx';
import type { SentMail } from '../records';
import { contactedCompanies } from './companies';
import { beijingTime } from './local-time';
import { toListedMail } from './records';
import { sequenceRows } from './sequence';
import { csv } from './spreadsheet';

const MOST_ROWS = 5000;
const percent = (part: number) => `${(part * 100).toFixed(1)}%`;

const mailRows = (call: Call, sent: readonly SentMail[]) => [
  ['公司', '国家', '联系人', '邮箱', '发信邮箱', '第几封', '主题', '发送时间', '状态', '打开次数', '回复'],
  ...sent.slice(0, MOST_ROWS).map((mail) => {
    const row = toListedMail(call, mail);
    return [
      row.company_name,
      row.country_name,
      row.contact_name,
      row.contact_email,
      row.sender_email,
      String(row.sequence_no),
      row.subject,
      beijingTime(row.sent_at),
      row.status_label,
      String(row.opened_count),
      mail.replies.at(-1)?.text ?? '',
    ];
  }),
];
const companyRows = (call: Call, sent: readonly SentMail[]) => [
  ['公司', '国家', '行业', '发出', '打开', '回复', '退信', '最近触达', '状态'],
  ...contactedCompanies(call, sent)
    .slice(0, MOST_ROWS)
    .map((row) => [
      row.company_name,
      row.country_name,
      row.industry,
      row.sent,
      row.opened,
      row.replied,
      row.bounced,
      row.last_touched_on,
      row.status_label,
    ]),
];
const sequence = (sent: readonly SentMail[]) => [
  ['邮件', '发出', '打开', '打开率', '回复', '回复率', '退信', '退信率', '建议'],
  ...sequenceRows(sent).map((row) => [
    `第 ${row.sequence_no} 封`,
    row.sent,
    row.opened,
    percent(row.open_rate),
    row.replied,
    percent(row.reply_rate),
    row.bounced,
    percent(row.bounce_rate),
    row.suggestion,
  ]),
];

/** Exports the figures of a period as a spreadsheet file. */
export function exportedFile(call: Call, sent: readonly SentMail[], period: string) {
  const kind = call.query.get('kind') ?? 'emails';
  const file = (name: string, ending: string, mime: string, content: string | Uint8Array) => ({
    content: Buffer.from(content).toString('base64'),
    mime,
    filename: `${name}-${period}.${ending}`,
  });
  if (kind === 'companies')
    return file('客户表现', 'xlsx', XLSX_TYPE, xlsx(companyRows(call, sent), '客户表现'));
  if (kind === 'sequence')
    return file('开发信序列效果', 'xlsx', XLSX_TYPE, xlsx(sequence(sent), '开发信序列效果'));
  return file('发信记录', 'csv', 'text/csv', csv(mailRows(call, sent)));
}
