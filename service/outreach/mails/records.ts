import { dayOf, findOr404, pageOf, routes, type Call } from '../../core';
import { normalizeForSearch } from '@/platform/normalize-for-search';
import { agents } from '../../agents/seed';
import { visibleAgents } from '../../agents/visible';
import { countryName } from '../../prospects/markets';
import { companiesOf } from '../../prospects/seed';
import { recipientOf, type SentMail } from '../records';
import { sentLocalTime } from './local-time';
import { mails, withoutFuture } from './mails';
import { isWithin, periodOf } from './period';
import { MAIL_FILTERS, mailStatusOf, count, type MailFilter } from './status';

export const MAIL_LABELS = {
  failed: '发送失败',
  bounced: '退信',
  replied: '已回复',
  opened: '已打开',
  delivered: '已送达',
};
const MAX_REPLY_LENGTH = 8192;

/** All current mails of the agents that the caller may see, with the caller's own read state. */
export function visibleMails(call: Call): SentMail[] {
  const ids = new Set(visibleAgents(call).map(({ id }) => id));
  return call.world
    .get(mails)
    .filter(({ agent_id }) => ids.has(agent_id))
    .map((mail) => withoutFuture(call.world, mail))
    .map((mail) => ({
      ...mail,
      replies: mail.replies.map((reply) => ({
        ...reply,
        is_read: reply.is_read || (reply.seen_by?.includes(call.me) ?? false),
      })),
    }));
}
export const unreadReplies = (call: Call): SentMail[] => visibleMails(call).filter(MAIL_FILTERS.unread);

const latestOf = (mail: SentMail): string =>
  [mail.sent_at, mail.bounced_at ?? '', ...mail.opened_at, ...mail.replies.map(({ at }) => at)]
    .toSorted()
    .at(-1) ?? mail.sent_at;

export function companyOfMail(call: Call, mail: SentMail) {
  const owner = call.world.byId(agents, mail.agent_id)?.user_id ?? '';
  return companiesOf(call.world, owner).find(({ id }) => id === mail.company_basic_id);
}

/** A mail for lists, without its text. */
export function toListedMail(call: Call, mail: SentMail) {
  const agent = call.world.byId(agents, mail.agent_id);
  const company = companyOfMail(call, mail);
  const status = mailStatusOf(mail);
  const reply = mail.replies.at(-1);
  return {
    record_id: mail.id,
    step_id: mail.step_id,
    agent_id: mail.agent_id,
    agent_name: agent?.name ?? '',
    company_basic_id: mail.company_basic_id,
    company_name: company?.display_name ?? '',
    country_name: company ? countryName(company.country_code) : '',
    ...recipientOf(mail),
    sender_email: mail.sender_email,
    sequence_no: mail.sequence_no,
    day_title: mail.strategy,
    subject: mail.subject,
    status,
    status_label: MAIL_LABELS[status],
    step_status: mail.failure_reason === null ? 'COMPLETED' : 'FAILED',
    failure_reason: mail.failure_reason,
    sent_at: mail.sent_at,
    ...sentLocalTime(company?.country_code, mail.sent_at),
    sent_local_date: dayOf(mail.sent_at),
    opened_count: mail.opened_at.length,
    last_opened_at: mail.opened_at.at(-1) ?? null,
    replied: reply !== undefined,
    replied_at: reply?.at ?? null,
    reply_unread: MAIL_FILTERS.unread(mail),
    reply_event_id: reply?.event_id ?? null,
    is_auto_reply: reply?.is_auto_reply ?? false,
    reply_preview: reply?.text.slice(0, 80) ?? '',
    reply_insight: reply?.insight ?? null,
    bounced: mail.bounced_at !== null,
    bounced_at: mail.bounced_at,
    bounce_reason: mail.bounce_reason,
    latest_action_local_date: dayOf(latestOf(mail)),
  };
}

function detailedMail(call: Call, mail: SentMail) {
  const replies = mail.replies.map(({ event_id, at, text, html = '', is_long = false, is_auto_reply }) => ({
    event_id,
    is_auto_reply,
    message_id: `r-${event_id}`,
    subject: `Re: ${mail.subject}`,
    from_email: mail.contact_email,
    preview: text.slice(0, 80),
    body_html: html,
    body_text: text.slice(0, MAX_REPLY_LENGTH),
    received_at: at,
    has_body: true,
    body_truncated: is_long,
  }));
  // The old format has no list, but the fields of the first reply: `reply_subject`, `reply_preview` and so on.
  const fieldsOfFirst = Object.entries(replies[0] ?? {}).map(([name, value]) => [`reply_${name}`, value]);
  return {
    ...toListedMail(call, mail),
    body_html: mail.body_html,
    events: mail.opened_at.map((at) => ({ type: 'mail_opened', at, message_id: `m-${mail.id}` })),
    ...(mail.is_old_form ? Object.fromEntries(fieldsOfFirst) : { replies }),
  };
}

const searchText = (call: Call, mail: SentMail): string => {
  const company_name = companyOfMail(call, mail)?.display_name;
  return normalizeForSearch([mail.subject, mail.contact_name, mail.contact_email, company_name].join('\n'));
};

/** The filters of the query. */
function filtersOf(call: Call): Record<string, (mail: SentMail) => boolean> {
  const { query } = call;
  const agent_ids = call.list('agent_ids').filter((id) => id !== 'all');
  const [company, mailbox, sequence] = ['company_basic_id', 'email_account_id', 'sequence_no'].map((name) =>
    call.number(name, 0),
  );
  const text = normalizeForSearch(query.get('q'));
  const period = periodOf(call);
  return {
    agents: ({ agent_id }) => !agent_ids.length || agent_ids.includes(String(agent_id)),
    companies: ({ company_basic_id }) => !company || company_basic_id === company,
    mailbox: ({ email_account_id }) => !mailbox || email_account_id === mailbox,
    sequence: ({ sequence_no }) => !sequence || sequence_no === sequence,
    status: MAIL_FILTERS[query.get('status') as MailFilter] ?? (() => true),
    period: ({ sent_at }) => isWithin(period, sent_at),
    text: (mail) => !text || searchText(call, mail).includes(text),
  };
}

/** The mails that match the query. The options of a filter must not depend on its own value, so they ignore it. */
function matching(call: Call, ...ignored: string[]): SentMail[] {
  const filters = Object.entries(filtersOf(call)).filter(([name]) => !ignored.includes(name));
  return visibleMails(call).filter((mail) => filters.every(([, holds]) => holds(mail)));
}

export const rate = (part: number, whole: number): number => (whole ? part / whole : 0);
function summarizeMails(sent: readonly SentMail[]) {
  const delivered = count(sent, 'delivered');
  return {
    sent: sent.length,
    delivery_rate: rate(delivered, sent.length),
    open_rate: rate(count(sent, 'opened'), delivered),
    reply_rate: rate(count(sent, 'replied'), delivered),
    bounce_rate: rate(count(sent, 'bounced'), sent.length),
  };
}

function listBody(call: Call) {
  const all = matching(call);
  const direction = call.query.get('sort') === 'asc' ? 1 : -1;
  const sorted = all.toSorted((a, b) => direction * latestOf(a).localeCompare(latestOf(b)));
  const { items, ...page } = pageOf(call, sorted);
  const anyStatus = matching(call, 'status');
  const listed = (ignored: string) => matching(call, ignored).map((mail) => toListedMail(call, mail));
  const assistants = new Map(listed('agents').map(({ agent_id, agent_name }) => [agent_id, agent_name]));
  const companies = new Map(listed('companies').map((mail) => [mail.company_basic_id, mail.company_name]));
  return {
    ...page,
    items: items.map((mail) => toListedMail(call, mail)),
    summary: summarizeMails(matching(call, 'companies', 'status', 'sequence', 'text')),
    period: periodOf(call),
    status_counts: {
      all: anyStatus.length,
      ...Object.fromEntries(
        Object.entries(MAIL_FILTERS).map(([name, holds]) => [name, anyStatus.filter(holds).length]),
      ),
    },
    unread_reply_count: all.filter(MAIL_FILTERS.unread).length,
    agents: Array.from(assistants, ([agent_id, agent_name]) => ({ agent_id, agent_name })),
    companies: Array.from(companies, ([company_basic_id, company_name]) => ({
      company_basic_id,
      company_name,
    })),
  };
}

const unread = (call: Call) => ({ data: { unread_count: unreadReplies(call).length } });

export default routes((on) => {
  on.get('/outreach/email-records', (call) => ({ data: listBody(call) }));
  on.get('/outreach/email-records/unread-count', unread);
  on.get('/outreach/email-records/:id', (call) => ({
    data: detailedMail(call, findOr404(visibleMails(call), call.params['id'], '邮件不存在')),
  }));
  on.post('/outreach/email-records/mark-read', (call) => {
    const [steps, events] = [call.list('record_ids').map(Number), call.list('event_ids').map(Number)];
    const unreadMailIds = new Set(unreadReplies(call).map(({ id }) => id));
    const own = call.world.ownedBy(agents, call.me);
    for (const mail of call.world.get(mails).filter(({ id }) => unreadMailIds.has(id)))
      for (const reply of mail.replies) {
        const isSelected =
          call.flag('mark_all') || steps.includes(mail.step_id) || events.includes(reply.event_id);
        // Replies that lie in the future stay unread.
        if (!isSelected || reply.at > call.world.time()) continue;
        if (own.some(({ id }) => id === mail.agent_id)) reply.is_read = true;
        else (reply.seen_by ??= []).push(call.me);
      }
    return unread(call);
  });
});
