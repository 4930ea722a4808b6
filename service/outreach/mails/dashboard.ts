import { DAY, dayOf, pageOf, routes, type Call } from '../../core';
import { agentOf } from '../../agents/visible';
import { countAwaiting } from '../pool/status';
import type { SentMail } from '../records';
import { allAssistants, assistantsOf } from '../workbench/assistants';
import { companyPage, countConnected, contactedCompanies, filteredCompanies } from './companies';
import { exportedFile } from './export';
import { isWithin, periodOf, type Period } from './period';
import { toListedMail, visibleMails, rate } from './records';
import { sequenceRows } from './sequence';
import { MAIL_FILTERS, count, countMails, type MailFilter } from './status';
import { daysBetween, timing } from './timing';

/** The mails of the selected assistants in the selected period, and those of the preceding period of the same length. */
function selectMails(call: Call, one = call.query.get('agent_id')) {
  const ids = new Set(assistantsOf(call).map(({ id }) => id));
  const all = visibleMails(call).filter(
    ({ agent_id }) => ids.has(agent_id) && (!one || String(agent_id) === one),
  );
  const period = periodOf(call);
  const length = period.start ? daysBetween(period.start, period.end) + 1 : 0;
  const shift = (day: string) => dayOf(Date.parse(day) - length * DAY);
  const previousPeriod = period.start
    ? { ...period, start: shift(period.start), end: shift(period.end) }
    : null;
  return {
    period,
    sent: all.filter(({ sent_at }) => isWithin(period, sent_at)),
    previous: previousPeriod ? all.filter(({ sent_at }) => isWithin(previousPeriod, sent_at)) : [],
  };
}

/** Link target that shows exactly the counted mails. */
const linkTo = ({ start, end }: Period, more: object = {}) => ({
  tab: 'email_records',
  ...(start ? { period: 'custom', start, end } : { period: 'all' }),
  ...more,
});

const share = (mails: SentMail[], name: MailFilter, of: MailFilter | null) =>
  rate(count(mails, name), of ? count(mails, of) : mails.length);

function kpis({ sent, previous, period }: ReturnType<typeof selectMails>) {
  const rates: [key: MailFilter, label: string, of: MailFilter | null][] = [
    ['opened', '打开率', 'delivered'],
    ['replied', '回复率', 'delivered'],
    ['bounced', '退信率', null],
  ];
  return [
    {
      key: 'sent',
      label: '发送邮件',
      value: sent.length,
      previous: previous.length,
      delta_kind: 'count',
      unit: '封',
      subtitle: `触达 ${new Set(sent.map(({ company_basic_id }) => company_basic_id)).size} 家客户`,
      drill: linkTo(period),
    },
    {
      key: 'connected',
      label: '建联客户',
      value: countConnected(sent),
      previous: countConnected(previous),
      delta_kind: 'count',
      unit: '家',
      subtitle: '对方亲自回复过',
      drill: { tab: 'dashboard', company_status: 'connected' },
    },
    ...rates.map(([key, label, of]) => ({
      key,
      label,
      value: share(sent, key, of),
      previous: share(previous, key, of),
      delta_kind: 'rate',
      subtitle: `${count(sent, key)} 封`,
      drill: linkTo(period, { status: key }),
    })),
  ];
}

function actions(call: Call, { sent, period }: ReturnType<typeof selectMails>) {
  const names = (status: MailFilter) =>
    [...new Set(sent.filter(MAIL_FILTERS[status]).map((mail) => toListedMail(call, mail).company_name))]
      .slice(0, 3)
      .join('、');
  const mail = (key: string, status: MailFilter, label: string, cta: string) => ({
    key,
    label,
    count: count(sent, status),
    unit: '封',
    preview: names(status),
    cta,
    drill: linkTo(period, { status }),
  });
  const waiting = assistantsOf(call).reduce((sum, { id }) => sum + countAwaiting(call.world, id), 0);
  return [
    mail('replied', 'replied', '客户回复', '查看回复'),
    mail('unread', 'unread', '未读回复', '去阅读'),
    mail('bounce', 'bounced', '退信', '更换联系人'),
    {
      key: 'pending_approval',
      label: '待审批',
      count: waiting,
      unit: '家',
      preview: '确认后在下一个工作时段发送',
      cta: '去审批',
      drill: { tab: 'prospect_pool', pool_status: 'pending_approval' },
    },
  ];
}

function trend(call: Call, { sent, period }: ReturnType<typeof selectMails>) {
  const first = period.start || dayOf(sent.map(({ sent_at }) => sent_at).toSorted()[0] ?? call.world.time());
  const last = period.end || dayOf(call.clock.now());
  const requestedGrain = call.query.get('trend_grain');
  const grain =
    requestedGrain === 'day' || requestedGrain === 'month'
      ? requestedGrain
      : daysBetween(first, last) < 31
        ? 'day'
        : 'month';
  const length = grain === 'day' ? 10 : 7;
  const labels = Array.from({ length: daysBetween(first, last) + 1 }, (_, index) =>
    new Date(Date.parse(first) + index * DAY).toISOString().slice(0, length),
  );
  const points = [...new Set(labels)].map((label) => {
    const mails = sent.filter(({ sent_at }) => dayOf(sent_at).startsWith(label));
    return { label, mails, delivered: count(mails, 'delivered') };
  });
  return {
    grain,
    labels: points.map(({ label }) => label),
    sent: points.map(({ mails }) => mails.length),
    open_rate: points.map(({ mails, delivered }) => rate(count(mails, 'opened'), delivered)),
    reply_rate: points.map(({ mails, delivered }) => rate(count(mails, 'replied'), delivered)),
  };
}

function dashboard(call: Call) {
  const scoped = selectMails(call);
  const { sent, previous, period } = scoped;
  const companies = contactedCompanies(call, sent);
  const connected = companies.flatMap((company) => (company.is_connected ? company.company_name : []));
  return {
    period,
    // All assistants, not only the selected ones, since this list fills the selector.
    agents: allAssistants(call).map(({ id, name }) => ({ agent_id: id, agent_name: name })),
    kpis: kpis(scoped),
    actions: actions(call, scoped),
    recent_connections: { text: connected.slice(0, 3).join('、') || '还没有客户回复' },
    sequence: { rows: sequenceRows(sent) },
    trend: trend(call, scoped),
    timing: timing(sent, previous),
    companies: companyPage(call, companies),
    export: {
      email_count: sent.length,
      company_count: companies.length,
      period_label: period.selector_label,
    },
  };
}

const selectMailsOfAgent = (call: Call) => selectMails(call, String(agentOf(call).id));

export default routes((on) => {
  on.get('/outreach/dashboard', (call) => ({ data: dashboard(call) }));
  on.get('/outreach/dashboard/export', (call) => {
    const { sent, period } = selectMails(call);
    return { data: exportedFile(call, sent, period.selector_label) };
  });
  on.get('/agents/:id/outreach-dashboard', (call) => {
    const scoped = selectMailsOfAgent(call);
    return {
      data: { period: scoped.period, kpi: countMails(scoped.sent), charts: { trend: trend(call, scoped) } },
    };
  });
  on.get('/agents/:id/outreach-dashboard/companies', (call) => ({
    data: pageOf(call, filteredCompanies(call, contactedCompanies(call, selectMailsOfAgent(call).sent))),
  }));
});
