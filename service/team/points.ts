import { accounts } from '../account/seed';
import { chats } from '../chat/seed';
import { DAY, fileResponse, monthStart, newestBy, pageOf, routes, type Call, type World } from '../core';
import { organizationBalance } from '../credit/ledger';
import { membershipOf } from '../credit/membership';
import { OPERATIONS } from '../credit/operations';
import type { LedgerEntry } from '../credit/records';
import { ledgerEntries } from '../credit/seed';
import { toRows, xlsx, XLSX_TYPE, type Columns } from '../files/xlsx';
import { beijingTime } from '../outreach/mails/local-time';
import { managedOrganization, membersOf, organizationOf, SEAT_LIMIT, seatsUsed } from './organization';

const MONTHS = 6;

const entriesOf = (world: World, org_id: number): LedgerEntry[] =>
  world.get(ledgerEntries).filter((entry) => entry.org_id === org_id && entry.purse === 'organization');
const sum = (entries: LedgerEntry[], sign: 1 | -1): number =>
  entries.reduce((total, { total_points }) => total + Math.max(0, sign * total_points), 0);

function trendOf(world: World, entries: LedgerEntry[]) {
  const now = world.clock.now();
  return Array.from({ length: MONTHS }, (_, index) => {
    const [from, to] = [index - MONTHS + 1, index - MONTHS + 2].map((later) =>
      new Date(monthStart(now, later)).toISOString(),
    ) as [string, string];
    const entriesInMonth = entries.filter(({ created_at }) => created_at >= from && created_at < to);
    return {
      month: beijingTime(from).slice(0, 7),
      consumed_points: sum(entriesInMonth, -1),
      credited_points: sum(entriesInMonth, 1),
    };
  });
}

function analytics(world: World, org_id: number) {
  const months = trendOf(world, entriesOf(world, org_id));
  const month_consumed_points = months.at(-1)?.consumed_points ?? 0;
  const days = Math.max(1, (world.clock.now() - monthStart(world.clock.now())) / DAY);
  const available_points = organizationBalance(world, org_id);
  const owner = membersOf(world, org_id).find(({ org_role }) => org_role === 'super_admin');
  return {
    balance: {
      available_points,
      member_expire_at: owner ? membershipOf(world, owner.user_id).member_expire_at : null,
      month_consumed_points,
      estimated_available_days: month_consumed_points
        ? Math.round(available_points / (month_consumed_points / days))
        : null,
    },
    trend: { months },
  };
}

/** The entries that match the query, newest first. */
function filteredEntries(call: Call): LedgerEntry[] {
  const [user, type] = ['user_id', 'biz_type'].map((name) => call.query.get(name));
  return entriesOf(call.world, managedOrganization(call))
    .filter(
      (entry) =>
        (!user || entry.user_id === user) && (!type || String(OPERATIONS[entry.operation].biz_type) === type),
    )
    .toSorted((a, b) => newestBy<LedgerEntry>('created_at')(a, b) || b.id - a.id);
}

function toBody(world: World, entry: LedgerEntry) {
  const member = world.get(accounts).find(({ user_id }) => user_id === entry.user_id);
  const chat = world.byId(chats, entry.chat_id);
  return {
    id: entry.id,
    flow_no: entry.flow_no,
    created_at: entry.created_at,
    points_change: entry.total_points,
    member: { nickname: member?.nickname ?? '', email: member?.email ?? '' },
    operation_type: { ...OPERATIONS[entry.operation], title: entry.operation },
    detail: {
      title: entry.title,
      remark: entry.remark,
      chat_id: entry.chat_id,
      chat_name: chat?.name ?? '',
      item_count: entry.item_count,
    },
  };
}

const COLUMNS: Columns<ReturnType<typeof toBody>> = [
  ['时间', (entry) => beijingTime(entry.created_at)],
  ['成员', ({ member }) => member.nickname],
  ['邮箱', ({ member }) => member.email],
  ['操作类型', (entry) => entry.operation_type.title],
  ['详情', ({ detail }) => detail.remark || detail.title],
  ['对话', ({ detail }) => detail.chat_name],
  ['数量', ({ detail }) => detail.item_count ?? ''],
  ['积分变动', (entry) => entry.points_change],
];

export default routes((on) => {
  on.get('/organization/:org/points', (call) => {
    const id = organizationOf(call);
    return { account_id: 9000 + id, seat_used: seatsUsed(call.world, id), seat_limit: SEAT_LIMIT };
  });
  on.get('/organization/:org/points/analytics', (call) => analytics(call.world, managedOrganization(call)));
  on.get('/organization/:org/points/details', (call) => {
    const page = pageOf(call, filteredEntries(call));
    return { ...page, items: page.items.map((entry) => toBody(call.world, entry)) };
  });
  on.get('/organization/:org/points/details/export', (call) => {
    const entries = filteredEntries(call).map((entry) => toBody(call.world, entry));
    const day = beijingTime(call.world.time()).slice(0, 10);
    return fileResponse(xlsx(toRows(COLUMNS, entries), '积分明细'), XLSX_TYPE, `积分明细 ${day}.xlsx`);
  });
});
