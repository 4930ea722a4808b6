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
import { MAIL_FILTERS, mailStatusOf, count } from './status';

export const MAIL_LABELS = {
  failed: '发送失败',
  bounced: '退信',
  replied: '已回复',
  opened: '已打开',
  delivered: '已送达',
};
const MAX_REPLY_LENGTH = 8192;
const ACTIONS = { ...MAIL_LABELS, delivered: '已发送' };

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
  const latest = latestOf(mail);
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
    latest_action_at: latest,
    latest_action_label: ACTIONS[status],
    latest_action_kind: status === 'delivered' ? 'sent' : status,
    latest_action_local_date: dayOf(latest),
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

type Dimension = 'agents' | 'companies' | 'status';
/** The mails that match the query. `ignored` ignores one filter, because the options of a filter must not depend on its own value. */
function matching(call: Call, ignored?: Dimension): SentMail[] {
  const { query } = call;
  const agent_ids = ignored === 'agents' ? [] : call.list('agent_ids').filter((id) => id !== 'all');
  const company = ignored === 'companies' ? 0 : call.number('company_basic_id', 0);
  const status = ignored === 'status' ? 'all' : query.get('status') || 'all';
  const [mailbox, sequence] = [call.number('email_account_id', 0), call.number('sequence_no', 0)];
  const text = normalizeForSearch(query.get('q'));
  const period = periodOf(call);
  const matches = MAIL_FILTERS[status as keyof typeof MAIL_FILTERS];
  return visibleMails(call).filter(
    (mail) =>
      (!agent_ids.length || agent_ids.includes(String(mail.agent_id))) &&
      (!company || mail.company_basic_id === company) &&
      (!mailbox || mail.email_account_id === mailbox) &&
      (!sequence || mail.sequence_no === sequence) &&
      (!matches || matches(mail)) &&
      isWithin(period, mail.sent_at) &&
      (!text ||
        normalizeForSearch(
          [mail.subject, mail.contact_name, mail.contact_email, companyOfMail(call, mail)?.display_name].join(
            '\n',
          ),
        ).includes(text)),
  );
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

const distinct = <T extends object>(items: T[], key: keyof T): T[] => [
  ...new Map(items.map((item) => [item[key], item])).values(),
];

function listBody(call: Call) {
  const all = matching(call);
  const direction = call.query.get('sort') === 'asc' ? 1 : -1;
  const sorted = all.toSorted((a, b) => direction * latestOf(a).localeCompare(latestOf(b)));
  const { items, ...page } = pageOf(call, sorted);
  const anyStatus = matching(call, 'status');
  const agent_ids = call.list('agent_ids').filter((id) => id !== 'all');
  const mailbox = call.number('email_account_id', 0);
  const period = periodOf(call);
  const optionsFor = (dimension: Dimension) =>
    matching(call, dimension).map((mail) => toListedMail(call, mail));
  return {
    ...page,
    items: items.map((mail) => toListedMail(call, mail)),
    summary: summarizeMails(
      visibleMails(call).filter(
        (mail) =>
          (!agent_ids.length || agent_ids.includes(String(mail.agent_id))) &&
          (!mailbox || mail.email_account_id === mailbox) &&
          isWithin(period, mail.sent_at),
      ),
    ),
    period,
    status_counts: {
      all: anyStatus.length,
      ...Object.fromEntries(
        Object.entries(MAIL_FILTERS).map(([name, holds]) => [name, anyStatus.filter(holds).length]),
      ),
    },
    unread_reply_count: all.filter(MAIL_FILTERS.unread).length,
    agents: distinct(
      optionsFor('agents').map(({ agent_id, agent_name }) => ({ agent_id, agent_name })),
      'agent_id',
    ),
    companies: distinct(
      optionsFor('companies').map(({ company_basic_id, company_name }) => ({
        company_basic_id,
        company_name,
      })),
      'company_basic_id',
    ),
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
