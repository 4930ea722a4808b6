import type { World } from '../../core';
import { marketOfCountry } from '../../prospects/markets';
import type { KeyContact } from '../../prospects/records';
import { tradeOf } from '../../trade/trade';
import { mailsOfMember } from '../mails/mails';
import { beijingTime, localTimeIn } from '../mails/local-time';
import { countMails, hasPersonalReply, personalReplies } from '../mails/status';
import { recipientOf, type PoolMember, type SentMail, type StoredStep } from '../records';
import { namesFor } from '../texts/names';
import { translateMail } from '../texts/sentences';
import { companyOfMember } from './members';
import { findHandoffReview } from './reviews';
import { isOpen } from './status';
import { timelineOf } from './timeline';

const percent = (part: number, whole: number) => (whole ? Math.round((part / whole) * 1000) / 10 : 0);
/** The customer's current local time. */
function customerTime(country: string | undefined, now: string) {
  const clock = localTimeIn(country, now).slice(11, 16);
  const hour = Number(clock.slice(0, 2));
  return { local_time_label: `当地时间 ${clock}`, is_night: hour < 7 || hour >= 21 };
}

/** The latest personal reply, after which the user should take over. */
function takeoverCard(world: World, user_id: string, sent: readonly SentMail[]) {
  const mail = sent.findLast(hasPersonalReply);
  const reply = personalReplies(sent).at(-1);
  if (!mail || !reply) return null;
  return {
    title: '客户已回复，建议由你接管',
    intent_label: reply.insight?.intent_label ?? '',
    ...recipientOf(mail),
    sequence_label: `第 ${mail.sequence_no} 封`,
    received_local_label: beijingTime(reply.at).slice(5),
    reply_text: reply.text,
    reply_translation: translateMail(reply.text, namesFor(world, user_id)),
    requirements: reply.insight?.requirements ?? [],
    can_takeover: true,
    email_thread_count: sent.length,
  };
}

/** The contacts to whom the plan writes, and those whom it leaves out. */
function keyContacts(people: readonly KeyContact[], steps: readonly StoredStep[]) {
  const contactedIds = new Set(steps.map(({ contact_id }) => contact_id));
  const contacts = people.map(({ contact_uid, name, title, email, email_status }) => ({
    contact_id: contact_uid,
    name,
    title,
    email,
    email_status,
  }));
  return {
    intro: '每家公司最多写给两位联系人。',
    contacts: contacts
      .filter(({ contact_id }) => contactedIds.has(contact_id))
      .map((contact, index) => ({
        ...contact,
        tier: index ? '备选' : '首选',
        play: index ? '比首选晚一天联系，换一个人问' : '用一个具体的采购问题开场',
        highlight: !index,
      })),
    discarded: contacts
      .filter(({ contact_id }) => !contactedIds.has(contact_id))
      .map((contact) => ({ ...contact, reason: contact.email ? '先写给前两位联系人' : '没有邮箱' })),
    discarded_note: '没有排除任何联系人',
  };
}

/** The company's outreach overview, computed from its plan and mails. */
export function toMemberOverview(world: World, member: PoolMember) {
  const company = companyOfMember(world, member);
  const trade = tradeOf(world, company?.user_id ?? '');
  const sent = mailsOfMember(world, member);
  const steps = member.plan?.steps ?? [];
  const { bounced, ...figures } = countMails(sent);
  const needsHandoff = findHandoffReview(world, member) !== undefined;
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
      ...figures,
      open_rate: percent(figures.opened, sent.length),
      reply_rate: percent(figures.replied, sent.length),
      todos: {
        pending_handoff: Number(needsHandoff),
        paused: member.paused_at ? steps.filter(isOpen).length : 0,
        bounced,
      },
    },
    takeover_card: needsHandoff ? takeoverCard(world, company?.user_id ?? '', sent) : null,
    progress: {
      summary_line: `共 ${steps.length} 封邮件，已发送 ${sent.length} 封`,
      steps: timelineOf(world, member, sent),
    },
    key_contacts: keyContacts(company?.key_contact ?? [], steps),
    entry_points: [
      { headline: '产品', when: '首封使用', body: `介绍${trade.goods[0].name}，问能不能发照片和价格。` },
      { headline: '优势', when: '对方有兴趣时', body: trade.strengths || '先问清对方最看重什么。' },
    ].map((entry, index) => ({ index: index + 1, primary: index === 0, ...entry })),
    company_fit: {
      summary: company?.description ?? '',
      tags: [
        ...(company?.trade_presence.some(({ total }) => total)
          ? [{ label: '持续进口', tone: 'positive' }]
          : []),
        ...(company?.employees ? [{ label: company.employees, tone: 'neutral' }] : []),
      ],
    },
  };
}
