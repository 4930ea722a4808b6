import type { OutreachEmailRecord } from '../../../model/email-record';
import { getReplies } from '../../record/replies';
import { formatBeijingTime, parseIsoTime } from '../../record/time';

interface StatusChip {
  text: string;
  tone: 'brand' | 'blue' | 'red';
}

/** The mail's status as chips in the header. */
export function buildStatusChips(record: OutreachEmailRecord): StatusChip[] {
  const sent = formatBeijingTime(record.sent_at);
  if (record.bounced)
    return [
      { text: `已发送 ${sent}`, tone: 'brand' },
      { text: `退信 ${formatBeijingTime(record.bounced_at)}`, tone: 'red' },
    ];
  // Uses `status`, not `step_status`, because the pill beside the subject does too: both must agree.
  if (record.status === 'failed') return [{ text: `发送失败 ${sent}`, tone: 'red' }];
  const chips: StatusChip[] = [{ text: `已送达 ${sent}`, tone: 'brand' }];
  const { opened_count = 0, last_opened_at } = record;
  if (opened_count > 0) {
    const latest = last_opened_at ? ` · 最近 ${formatBeijingTime(last_opened_at)}` : '';
    chips.push({ text: `已打开 ${opened_count} 次${latest}`, tone: 'blue' });
  }
  if (!record.replied) return chips;
  const replies = getReplies(record);
  const latest = formatBeijingTime(replies.at(-1)?.received_at || record.replied_at);
  const text = replies.length > 1 ? `已回复 ${replies.length} 次 · 最近 ${latest}` : `已回复 ${latest}`;
  return [...chips, { text, tone: 'brand' }];
}

const formatCustomerSendTime = (localTime: string): string => localTime.replace('T', ' ').slice(0, 16);

function timeInZone(sent_at: string | undefined, timeZone: string): string {
  const time = parseIsoTime(sent_at);
  if (time === null) return '';
  try {
    // Sweden writes times in the format shown here: 2025-03-04 09:30.
    return new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'short' }).format(
      time,
    );
  } catch {
    // Unknown time zone.
    return '';
  }
}

/** Sequence number, assistant and, if known, the customer's local time of the sending. */
export function formatContextLine(record: OutreachEmailRecord): string {
  const { sequence_no, agent_name, sent_at, sent_timezone } = record;
  const localTime = record.sent_at_local || (sent_timezone ? timeInZone(sent_at, sent_timezone) : '');
  return [
    sequence_no ? `第 ${sequence_no} 封` : '',
    agent_name,
    localTime ? `客户当地 ${formatCustomerSendTime(localTime)}` : '',
  ]
    .filter(Boolean)
    .join(' · ');
}
