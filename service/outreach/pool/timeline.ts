import { DAY, type World } from '../../core';
import { beijingTime } from '../mails/local-time';
import { mailStatusOf } from '../mails/status';
import { recipientOf, type PoolMember, type SentMail, type StoredStep } from '../records';
import { isOpen } from './status';

/** By the status of the mail, or of its step if it was not sent yet. */
const STATES: Record<string, [state: string, label: string]> = {
  failed: ['failed', '发送失败'],
  bounced: ['bounced', '已退信'],
  replied: ['read', '已打开'],
  opened: ['read', '已打开'],
  delivered: ['sent', '已发送'],
  AWAITING_APPROVAL: ['awaiting_approval', '待审批'],
  PENDING: ['planned', '已计划'],
  CANCELLED: ['cancelled', '已取消'],
};

/** A planned or sent mail. */
function mailEntry(member: PoolMember, step: StoredStep, mail: SentMail | undefined) {
  const mailStatus = mail && mailStatusOf(mail);
  const isPaused = member.paused_at && isOpen(step);
  const [state, state_label] = isPaused
    ? ['paused', '已暂停']
    : (STATES[mailStatus ?? step.status] ?? ['', '']);
  return {
    time: step.executed_at ?? step.scheduled_at,
    row: {
      step_key: step.step_key,
      workflow_id: `mission-${member.id}`,
      direction: 'outbound',
      action: 'email.send_mail',
      channel: 'email',
      channel_label: '邮件',
      action_label: '发送邮件',
      state,
      state_label,
      status: step.status,
      ...recipientOf(step),
      sequence_no: step.sequence_no,
      title: step.subject,
      subject: step.subject,
      full_text: step.full_text,
      ...(mail
        ? {
            email_status: mailStatus,
            bounced: mailStatus === 'bounced',
            read_at: mail.opened_at[0] ?? '',
            open_count: mail.opened_at.length,
            email_record_id: mail.id,
          }
        : {}),
    },
  };
}

const replyEntries = (mail: SentMail) =>
  mail.replies.map((reply) => ({
    time: reply.at,
    row: {
      event_id: reply.event_id,
      direction: 'inbound',
      action: 'email.reply',
      channel: 'email',
      channel_label: '邮件',
      action_label: reply.is_auto_reply ? '自动回复' : '客户回复',
      state: 'responded',
      state_label: '已回复',
      ...recipientOf(mail),
      title: `Re: ${mail.subject}`,
      full_text: reply.text,
      reply_unread: !reply.is_read,
      email_record_id: mail.id,
    },
  }));

interface Entry {
  time: string;
  /** What the client receives. */
  row: { direction: string; sequence_no?: number; status?: string };
}
/** The title of a day: its first mail, or the customer's reply. */
function titleOf(entries: readonly Entry[]): string {
  const firstMailNumber = Math.min(...entries.map(({ row }) => row.sequence_no ?? Infinity));
  if (firstMailNumber === Infinity) return '客户回复';
  return firstMailNumber === 1 ? '首次联系' : `第 ${firstMailNumber - 1} 次跟进`;
}

const DAY_STATES = { completed: '已完成', in_progress: '进行中', planned: '未开始', cancelled: '已取消' };
function stateOf(day: string, today: string, entries: readonly Entry[]): keyof typeof DAY_STATES {
  if (entries.every(({ row }) => row.status === 'CANCELLED')) return 'cancelled';
  return day < today ? 'completed' : day === today ? 'in_progress' : 'planned';
}

/** Adds to each entry the fields of its day in Beijing, and sorts them by time. */
function withDays(entries: readonly Entry[], today: string) {
  const rows = entries
    .map(({ time, row }) => ({ time: beijingTime(time), row }))
    .toSorted((a, b) => a.time.localeCompare(b.time));
  const firstDay = Date.parse(rows[0]?.time.slice(0, 10) ?? '');
  return rows.map(({ time, row }) => {
    const day_date = time.slice(0, 10);
    const ofDay = rows.filter((other) => other.time.startsWith(day_date));
    const day_status = stateOf(day_date, today, ofDay);
    return {
      ...row,
      day_date,
      day_number: (Date.parse(day_date) - firstDay) / DAY + 1,
      day_title: titleOf(ofDay),
      is_past: day_date < today,
      is_today: day_date === today,
      day_status,
      day_status_label: DAY_STATES[day_status],
      time_label: time.slice(11, 16),
    };
  });
}

/** The mails and replies of a company's outreach, grouped by day. */
export function timelineOf(world: World, member: PoolMember, sent: readonly SentMail[]) {
  const steps = member.plan?.steps ?? [];
  const entries = [
    ...steps.map((step) =>
      mailEntry(
        member,
        step,
        sent.find(({ step_id }) => step_id === step.id),
      ),
    ),
    ...sent.flatMap(replyEntries),
  ];
  return withDays(entries, beijingTime(world.time()).slice(0, 10));
}
