import type { Call } from '../../core';
import { toRows, xlsx, XLSX_TYPE, type Columns } from '../../files/xlsx';
import type { SentMail } from '../records';
import { contactedCompanies } from './companies';
import { beijingTime } from './local-time';
import { toListedMail } from './records';
import { sequenceRows } from './sequence';

const MOST_ROWS = 5000;
const percent = (part: number) => `${(part * 100).toFixed(1)}%`;

const MAILS: Columns<ReturnType<typeof toListedMail> & Pick<SentMail, 'replies'>> = [
  ['公司', (mail) => mail.company_name],
  ['国家', (mail) => mail.country_name],
  ['联系人', (mail) => mail.contact_name],
  ['邮箱', (mail) => mail.contact_email],
  ['发信邮箱', (mail) => mail.sender_email],
  ['第几封', (mail) => mail.sequence_no],
  ['主题', (mail) => mail.subject],
  ['发送时间', (mail) => beijingTime(mail.sent_at)],
  ['状态', (mail) => mail.status_label],
  ['打开次数', (mail) => mail.opened_count],
  ['回复', (mail) => mail.replies.at(-1)?.text ?? ''],
];

const COMPANIES: Columns<ReturnType<typeof contactedCompanies>[number]> = [
  ['公司', (company) => company.company_name],
  ['国家', (company) => company.country_name],
  ['行业', (company) => company.industry],
  ['发出', (company) => company.sent],
  ['打开', (company) => company.opened],
  ['回复', (company) => company.replied],
  ['退信', (company) => company.bounced],
  ['最近触达', (company) => company.last_touched_on],
  ['状态', (company) => company.status_label],
];

const SEQUENCE: Columns<ReturnType<typeof sequenceRows>[number]> = [
  ['邮件', (row) => `第 ${row.sequence_no} 封`],
  ['发出', (row) => row.sent],
  ['打开', (row) => row.opened],
  ['打开率', (row) => percent(row.open_rate)],
  ['回复', (row) => row.replied],
  ['回复率', (row) => percent(row.reply_rate)],
  ['退信', (row) => row.bounced],
  ['退信率', (row) => percent(row.bounce_rate)],
  ['建议', (row) => row.suggestion],
];

/** Escapes cells that spreadsheet programs would run as formulas; customers wrote these texts. */
const escapeFormula = (text: string): string => (/^[=+\-@]/.test(text) ? `'${text}` : text);
/** Starts with a byte order mark, by which Excel recognises UTF-8. */
const csv = (rows: (string | number)[][]): string =>
  `\uFEFF${rows.map((row) => row.map((value) => `"${escapeFormula(String(value)).replaceAll('"', '""')}"`).join(',')).join('\r\n')}`;

/** Exports the figures of a period as a spreadsheet file. */
export function exportedFile(call: Call, sent: readonly SentMail[], period: string) {
  const kind = call.query.get('kind') ?? 'emails';
  const file = (name: string, ending: string, mime: string, content: string | Uint8Array) => ({
    content: Buffer.from(content).toString('base64'),
    mime,
    filename: `${name}-${period}.${ending}`,
  });
  const workbook = (name: string, rows: (string | number)[][]) =>
    file(name, 'xlsx', XLSX_TYPE, xlsx(rows, name));
  if (kind === 'companies')
    return workbook('客户表现', toRows(COMPANIES, contactedCompanies(call, sent).slice(0, MOST_ROWS)));
  if (kind === 'sequence') return workbook('开发信序列效果', toRows(SEQUENCE, sequenceRows(sent)));
  const mails = sent
    .slice(0, MOST_ROWS)
    .map((mail) => ({ ...toListedMail(call, mail), replies: mail.replies }));
  return file('发信记录', 'csv', 'text/csv', csv(toRows(MAILS, mails)));
}
