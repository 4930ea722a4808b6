import type { World } from '../../core/world';
import { marketOfCountry } from '../../prospects/markets';
import { certificatesText, deliveryTimesText } from '../../trade/sentences';
import { tradeOf } from '../../trade/trade';
import { mailsOfMember } from '../mails/mails';
import { beijingTime, localTimeIn } from '../mails/local-time';
import { mailStatusOf } from '../mails/status';
import type { PoolMember, SentMail, StoredStep } from '../records';
import { companyOfMember } from './members';
import { findHandoffReview } from './reviews';

const percent = (part: number, whole: number) => (whole ? Math.round((part / whole) * 1000) / 10 : 0);
const STATES: Record<string, [state: string, label: string]> = {
  failed: ['failed', '发送失败'],
  bounced: ['bounced', '已退信'],
  replied: ['read', '已打开'],
  opened: ['read', '已打开'],
  delivered: ['sent', '已发送'],
  AWAITING_APPROVAL: ['awaiting_approval', '待审批'],
  PENDING: ['planned', '已计划'],
  CANCELLED: ['cancelled', '已取消'],
  SKIPPED: ['cancelled', '已跳过'],
};

function rowOf(member: PoolMember, step: StoredStep, mail: SentMail | undefined) {
  const mailStatus = mail && mailStatusOf(mail);
  const isPaused = member.paused_at && !mail;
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
      contact_id: step.contact_id,
      contact_name: step.contact_name,
      contact_title: step.contact_title,
      contact_email: step.contact_email,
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

const repliesOf = (mail: SentMail) =>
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
      contact_id: mail.contact_id,
      contact_name: mail.contact_name,
      contact_title: mail.contact_title,
      contact_email: mail.contact_email,
      title: `Re: ${mail.subject}`,
      full_text: reply.text,
      reply_unread: !reply.is_read,
      email_record_id: mail.id,
    },
  }));

interface Row {
  time: string;
  row: { direction: string; sequence_no?: number; status?: string };
}
/** The title of a day: its first mail, or the customer's reply. */
function titleOf(rows: readonly Row[]): string {
  const firstMailNumber = Math.min(...rows.map(({ row }) => row.sequence_no ?? Infinity));
  if (firstMailNumber === Infinity) return '客户回复';
  return firstMailNumber === 1 ? '首次联系' : `第 ${firstMailNumber - 1} 次跟进`;
}

const DAY_STATES = { completed: '已完成', in_progress: '进行中', planned: '未开始', cancelled: '已取消' };
function stateOf(day: string, today: string, rows: readonly Row[]): keyof typeof DAY_STATES {
  if (rows.every(({ row }) => row.status === 'CANCELLED')) return 'cancelled';
  return day < today ? 'completed' : day === today ? 'in_progress' : 'planned';
}

/** Groups rows by Beijing date; each row carries the fields of its day. */
function withDays(all: readonly Row[], today: string) {
  const rows = all.map(({ time, row }) => ({ time: beijingTime(time), row }));
  const days = [...new Set(rows.map(({ time }) => time.slice(0, 10)))].toSorted();
  return rows
    .toSorted((a, b) => a.time.localeCompare(b.time))
    .map(({ time, row }) => {
      const day_date = time.slice(0, 10);
      const ofDay = rows.filter((other) => other.time.startsWith(day_date));
      const day_status = stateOf(day_date, today, ofDay);
      return {
        ...row,
        day_date,
        day_number: days.indexOf(day_date) + 1,
        day_title: titleOf(ofDay),
        is_past: day_date < today,
        is_today: day_date === today,
        day_status,
        day_status_label: DAY_STATES[day_status],
        time_label: time.slice(11, 16),
      };
    });
}

/** The customer's current local time. */
function customerTime(country: string | undefined, now: string) {
  const clock = localTimeIn(country, now).slice(11, 16);
  const hour = Number(clock.slice(0, 2));
  return { local_time_label: `当地时间 ${clock}`, is_night: hour < 7 || hour >= 21 };
}

/** The company's outreach overview, computed from its plan and mails. */
export function toMemberOverview(world: World, member: PoolMember) {
  const company = companyOfMember(world, member);
  const trade = tradeOf(world, company?.user_id ?? '');
  const sent = mailsOfMember(world, member);
  const steps = member.plan?.steps ?? [];
  const count = (status: string) => sent.filter((mail) => mailStatusOf(mail) === status).length;
  const [opened, replied] = [
    sent.filter(({ opened_at }) => opened_at.length).length,
    sent.filter(({ replies }) => replies.length).length,
  ];
  const handoff = findHandoffReview(world, member);
  const answered = sent.findLast(({ replies }) => replies.some(({ is_auto_reply }) => !is_auto_reply));
  const reply = answered?.replies.findLast(({ is_auto_reply }) => !is_auto_reply);
  const contactedIds = new Set(steps.map(({ contact_id }) => contact_id));
  const contacts = (company?.key_contact ?? []).map(({ contact_uid, name, title, email, email_status }) => ({
    contact_id: contact_uid,
    name,
    title,
    email,
    email_status,
  }));
  const rows = [
    ...steps.map((step) =>
      rowOf(
        member,
        step,
        sent.find(({ step_id }) => step_id === step.id),
      ),
    ),
    ...sent.flatMap(repliesOf),
  ];
  return {
    meta: {
      country_name: company ? marketOfCountry(company.country_code).name : '',
      location: company?.location.split(',')[0] ?? '',
      industry: company?.industry ?? '',
      employees: company?.employees ?? '',
      domain: company?.domain ?? '',
      ...customerTime(company?.country_code, world.time()),
    },
    funnel: {
      sent: sent.length,
      opened,
      replied,
      open_rate: percent(opened, sent.length),
      reply_rate: percent(replied, sent.length),
      todos: {
        pending_handoff: handoff ? 1 : 0,
        paused: member.paused_at ? steps.filter(({ executed_at }) => !executed_at).length : 0,
        bounced: count('bounced'),
      },
    },
    takeover_card:
      handoff && answered && reply
        ? {
            title: '客户已回复，建议由你接管',
            intent_label: reply.insight?.intent_label ?? '',
            contact_name: answered.contact_name,
            contact_title: answered.contact_title,
            contact_email: answered.contact_email,
            sequence_label: `第 ${answered.sequence_no} 封`,
            received_local_label: beijingTime(reply.at).slice(5),
            reply_text: reply.text,
            reply_translation: reply.insight?.summary ?? '',
            requirements: reply.insight?.requirements ?? [],
            can_takeover: true,
            email_thread_count: sent.length,
          }
        : null,
    progress: {
      summary_line: `共 ${steps.length} 封邮件，已发送 ${sent.length} 封`,
      steps: withDays(rows, beijingTime(world.time()).slice(0, 10)),
    },
    key_contacts: {
      intro: '先联系直接负责采购的人。',
      contacts: contacts
        .filter(({ contact_id }) => contactedIds.has(contact_id))
        .map((contact, index) => ({
          ...contact,
          tier: index ? '备选' : '首选',
          play: index ? '首选三天没有打开时再联系' : '用一个具体的采购问题开场',
          highlight: !index,
        })),
      discarded: contacts
        .filter(({ contact_id }) => !contactedIds.has(contact_id))
        .map((contact) => ({ ...contact, reason: contact.email ? '职位与采购无关' : '没有邮箱' })),
      discarded_note: '没有排除任何联系人',
    },
    entry_points: [
      {
        index: 1,
        headline: '交期',
        primary: true,
        when: '首封使用',
        body: `近半年它的进口间隔从 30 天拉长到 45 天，可以用${deliveryTimesText(trade) || '更快的补货'}切入。`,
      },
      {
        index: 2,
        headline: '认证',
        primary: false,
        when: '对方问起资质时',
        body: certificatesText(trade)
          ? `${certificatesText(trade)}，可以随报价一起发。`
          : '先问清对方需要哪几份，再随报价一起发。',
      },
    ],
    company_fit: {
      summary: company?.description ?? '',
      tags: [
        { label: '持续进口', tone: 'positive' },
        { label: company?.employees ?? '', tone: 'neutral' },
      ],
    },
  };
}
