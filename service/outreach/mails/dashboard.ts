import type { Call } from '../../core/call';
import { newestBy, pageOf } from '../../core/resource';
import type { Routes } from '../../core/router';
import { DAY } from '../../core/clock';
import { xlsx } from '../../files/documents';
import { agentOf } from '../../agents/visible';
import { waitingIn } from '../pool/status';
import type { SentMail } from '../records';
import { dayOf } from '../workbench/digest';
import { assistantsOf } from '../workbench/assistants';
import { isWithin, periodOf, type Period } from './period';
import { listedMail, mailsOf, rate } from './records';
import { cell, csv, SHEET } from './spreadsheet';
import { MAIL_FILTERS, mailStatusOf } from './status';
import { daysBetween as days, timing } from './timing';

type Filter = keyof typeof MAIL_FILTERS;
const count = (sent: readonly SentMail[], name: Filter) => sent.filter(MAIL_FILTERS[name]).length;
/** The mails of the chosen assistants and period, and of as many days before it. */
function scope(call: Call) {
  const one = call.query.get('agent_id');
  const ids = new Set(assistantsOf(call).map(({ id }) => id));
  const all = mailsOf(call).filter(({ agent_id }) => ids.has(agent_id) && (!one || String(agent_id) === one));
  const period = periodOf(call);
  const length = period.start ? days(period.start, period.end) + 1 : 0;
  const shift = (day: string) => dayOf(Date.parse(day) - length * DAY);
  const before = period.start ? { ...period, start: shift(period.start), end: shift(period.end) } : null;
  return {
    all,
    period,
    sent: all.filter(({ sent_at }) => isWithin(period, sent_at)),
    previous: before ? all.filter(({ sent_at }) => isWithin(before, sent_at)) : [],
  };
}

/** Leads to exactly the mails that a figure has counted. */
const drill = ({ start, end }: Period, more: object = {}) => ({
  tab: 'email_records',
  ...(start ? { period: 'custom', start, end } : { period: 'all' }),
  ...more,
});

function kpis({ sent, previous, period }: ReturnType<typeof scope>) {
  const share = (mails: SentMail[], name: Filter, of: Filter | null) =>
    rate(count(mails, name), of ? count(mails, of) : mails.length);
  const rates: [key: Filter, label: string, of: Filter | null][] = [
    ['delivered', '送达率', null],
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
      drill: drill(period),
    },
    ...rates.map(([key, label, of]) => ({
      key,
      label,
      value: share(sent, key, of),
      previous: share(previous, key, of),
      delta_kind: 'rate',
      subtitle: `${count(sent, key)} 封`,
      drill: drill(period, { status: key }),
    })),
  ];
}

function actions(call: Call, { sent, period }: ReturnType<typeof scope>) {
  const names = (status: Filter) =>
    [...new Set(sent.filter(MAIL_FILTERS[status]).map((mail) => listedMail(call, mail).company_name))]
      .slice(0, 3)
      .join('、');
  const mail = (key: string, status: Filter, label: string, cta: string) => ({
    key,
    label,
    count: count(sent, status),
    unit: '封',
    preview: names(status),
    cta,
    drill: drill(period, { status }),
  });
  const waiting = assistantsOf(call).reduce((sum, { id }) => sum + waitingIn(call.world, id), 0);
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

const figures = (mails: readonly SentMail[]) => ({
  sent: mails.length,
  opened: count(mails, 'opened'),
  replied: count(mails, 'replied'),
  bounced: count(mails, 'bounced'),
});

/** The mails by a feature of theirs, in its order. */
function groupBy(mails: readonly SentMail[], key: 'sequence_no' | 'company_basic_id'): SentMail[][] {
  const values = [...new Set(mails.map((mail) => mail[key]))].toSorted((a, b) => a - b);
  return values.map((value) => mails.filter((mail) => mail[key] === value));
}

const sequence = (sent: readonly SentMail[]) =>
  groupBy(sent, 'sequence_no').map((mails) => {
    const delivered = count(mails, 'delivered');
    const found = figures(mails);
    return {
      sequence_no: mails[0]?.sequence_no ?? 0,
      ...found,
      open_rate: rate(found.opened, delivered),
      reply_rate: rate(found.replied, delivered),
      bounce_rate: rate(found.bounced, found.sent),
      suggestion: rate(found.opened, delivered) < 0.3 ? '换一个更具体的主题' : '保持现在的写法',
    };
  });

function trend(call: Call, { sent, period }: ReturnType<typeof scope>) {
  const first = period.start || dayOf(sent.map(({ sent_at }) => sent_at).toSorted()[0] ?? call.world.time());
  const last = period.end || dayOf(call.clock.now());
  const wanted = call.query.get('trend_grain');
  const grain = wanted === 'day' || wanted === 'month' ? wanted : days(first, last) < 31 ? 'day' : 'month';
  const length = grain === 'day' ? 10 : 7;
  const labels = Array.from({ length: days(first, last) + 1 }, (_, index) =>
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

const STATUS_LABELS = {
  failed: '发送失败',
  bounced: '退信',
  replied: '已回复',
  opened: '已打开',
  delivered: '已送达',
};
const RANKS = ['replied', 'opened', 'delivered', 'bounced', 'failed'] as const;

/** Each company with what its mails have come to; the best of them gives its status. */
function companies(call: Call, sent: readonly SentMail[]) {
  const rows = groupBy(sent, 'company_basic_id').map((mails) => {
    const { company_name, country_name } = listedMail(call, mails[0] as SentMail);
    const known = mails.map(mailStatusOf);
    const status = RANKS.find((rank) => known.includes(rank)) ?? 'delivered';
    const last_touched_on = dayOf(
      mails
        .map(({ sent_at }) => sent_at)
        .toSorted()
        .at(-1) ?? '',
    );
    return {
      company_basic_id: mails[0]?.company_basic_id ?? 0,
      agent_id: mails[0]?.agent_id,
      company_name,
      country_name,
      ...figures(mails),
      last_touched_on,
      status,
      status_label: STATUS_LABELS[status],
    };
  });
  const { query } = call;
  const [wanted, country, status] = [
    query.get('company_q')?.trim().toLowerCase() ?? '',
    query.get('country') ?? '',
    query.get('company_status') ?? '',
  ];
  const countries = [...new Set(rows.map(({ country_name }) => country_name))].map((name) => ({
    code: name,
    name,
  }));
  const sort = query.get('sort');
  const order =
    sort === 'replies' || sort === 'opens'
      ? (a: (typeof rows)[number], b: (typeof rows)[number]) =>
          sort === 'replies' ? b.replied - a.replied : b.opened - a.opened
      : newestBy<(typeof rows)[number]>('last_touched_on');
  const found = rows
    .filter(
      (row) =>
        row.company_name.toLowerCase().includes(wanted) &&
        (!country || row.country_name === country) &&
        (!status || row.status === status),
    )
    .toSorted(order);
  const from = (Math.max(1, call.number('company_page', 1)) - 1) * 8;
  return { rows, found, items: found.slice(from, from + 8), total: found.length, countries };
}

function dashboard(call: Call) {
  const scoped = scope(call);
  const { sent, previous, period } = scoped;
  const { items, total, countries, rows } = companies(call, sent);
  const replied = rows.filter(({ status }) => status === 'replied').map(({ company_name }) => company_name);
  return {
    period,
    agents: assistantsOf(call).map(({ id, name }) => ({ agent_id: id, agent_name: name })),
    kpis: kpis(scoped),
    actions: actions(call, scoped),
    recent_connections: { text: replied.slice(0, 3).join('、') },
    sequence: { rows: sequence(sent) },
    trend: trend(call, scoped),
    timing: timing(sent, previous),
    companies: { items, total, countries },
    export: { email_count: sent.length, company_count: rows.length, period_label: period.selector_label },
  };
}

function exported(call: Call) {
  const { sent, period } = scope(call);
  const kind = call.query.get('kind') ?? 'emails';
  const name = `${{ emails: '发信记录', companies: '客户触达', sequence: '序列表现' }[kind] ?? '发信记录'}-${period.selector_label}`;
  if (kind === 'emails') {
    const rows = sent.map((mail) => {
      const { company_name, contact_name, contact_email, subject, sent_at, status_label, reply_preview } =
        listedMail(call, mail);
      return [company_name, contact_name, contact_email, subject, sent_at, status_label, reply_preview];
    });
    const text = csv([['公司', '联系人', '邮箱', '主题', '发送时间', '状态', '回复'], ...rows]);
    return { content: Buffer.from(text).toString('base64'), mime: 'text/csv', filename: `${name}.csv` };
  }
  const rows =
    kind === 'companies'
      ? companies(call, sent).rows.map((row) => [
          cell(row.company_name),
          row.country_name,
          row.sent,
          row.opened,
          row.replied,
          row.status_label,
        ])
      : sequence(sent).map((row) => [
          `第 ${row.sequence_no} 封`,
          row.sent,
          row.opened,
          row.replied,
          row.bounced,
        ]);
  const head =
    kind === 'companies'
      ? ['公司', '国家', '发出', '打开', '回复', '状态']
      : ['邮件', '发出', '打开', '回复', '退信'];
  return {
    content: Buffer.from(xlsx([head, ...rows], name)).toString('base64'),
    mime: SHEET,
    filename: `${name}.xlsx`,
  };
}

const ofOne = (call: Call) => {
  const { id } = agentOf(call);
  const scoped = scope(call);
  return { ...scoped, sent: scoped.sent.filter(({ agent_id }) => agent_id === id) };
};

export function dashboardRoutes(on: Routes): void {
  on.get('/outreach/dashboard', (call) => ({ data: dashboard(call) }));
  on.get('/outreach/dashboard/export', (call) => ({ data: exported(call) }));
  on.get('/agents/:id/outreach-dashboard', (call) => {
    const scoped = ofOne(call);
    return {
      data: { period: scoped.period, kpi: figures(scoped.sent), charts: { trend: trend(call, scoped) } },
    };
  });
  on.get('/agents/:id/outreach-dashboard/companies', (call) => ({
    data: pageOf(call, companies(call, ofOne(call).sent).found),
  }));
}
