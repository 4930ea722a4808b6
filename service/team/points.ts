import { accounts } from '../account/seed';
import { chats } from '../chat/seed';
import { fileResponse } from '../core/responses';
import type { Call } from '../core/call';
import { DAY, monthStart } from '../core/clock';
import { newestBy, pageOf } from '../core/resource';
import type { Routes } from '../core/router';
import type { World } from '../core/world';
import { organizationBalance } from '../credit/ledger';
import { membershipOf } from '../credit/membership';
import { OPERATIONS } from '../credit/operations';
import type { PointsFlow } from '../credit/records';
import { pointsFlows } from '../credit/seed';
import { xlsx } from '../files/documents';
import { beijingTime } from '../outreach/mails/local-time';
import { managedOrganization, membersOf, organizationOf, SEAT_LIMIT, seatsUsed } from './organization';

const MONTHS = 6;

const flowsOf = (world: World, org_id: number): PointsFlow[] =>
  world.get(pointsFlows).filter((flow) => flow.org_id === org_id && flow.purse === 'organization');
const sum = (flows: PointsFlow[], sign: 1 | -1): number =>
  flows.reduce((total, { total_points }) => total + Math.max(0, sign * total_points), 0);

function trendOf(world: World, flows: PointsFlow[]) {
  const now = world.clock.now();
  return Array.from({ length: MONTHS }, (_, index) => {
    const [from, to] = [index - MONTHS + 1, index - MONTHS + 2].map((later) =>
      new Date(monthStart(now, later)).toISOString(),
    ) as [string, string];
    const flowsInPeriod = flows.filter(({ created_at }) => created_at >= from && created_at < to);
    return {
      month: beijingTime(from).slice(0, 7),
      consumed_points: sum(flowsInPeriod, -1),
      credited_points: sum(flowsInPeriod, 1),
    };
  });
}

function analytics(world: World, org_id: number) {
  const months = trendOf(world, flowsOf(world, org_id));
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
function filteredFlows(call: Call): PointsFlow[] {
  const [user, type] = ['user_id', 'biz_type'].map((name) => call.query.get(name));
  return flowsOf(call.world, managedOrganization(call))
    .filter(
      (flow) =>
        (!user || flow.user_id === user) && (!type || String(OPERATIONS[flow.operation].biz_type) === type),
    )
    .toSorted((a, b) => newestBy<PointsFlow>('created_at')(a, b) || b.id - a.id);
}

function toBody(world: World, flow: PointsFlow) {
  const member = world.get(accounts).find(({ user_id }) => user_id === flow.user_id);
  const chat = world.get(chats).find(({ id }) => id === flow.chat_id);
  return {
    id: flow.id,
    flow_no: flow.flow_no,
    created_at: flow.created_at,
    points_change: flow.total_points,
    member: { nickname: member?.nickname ?? '', email: member?.email ?? '' },
    operation_type: { ...OPERATIONS[flow.operation], title: flow.operation },
    detail: {
      title: flow.title,
      remark: flow.remark,
      chat_id: flow.chat_id,
      chat_name: chat?.name ?? '',
      item_count: flow.item_count,
    },
  };
}

const COLUMNS = ['时间', '成员', '邮箱', '操作类型', '详情', '对话', '数量', '积分变动'];
const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

export function pointsRoutes(on: Routes): void {
  on.get('/organization/:org/points', (call) => {
    const id = organizationOf(call);
    return { account_id: 9000 + id, seat_used: seatsUsed(call.world, id), seat_limit: SEAT_LIMIT };
  });
  on.get('/organization/:org/points/analytics', (call) => analytics(call.world, managedOrganization(call)));
  on.get('/organization/:org/points/details', (call) => {
    const page = pageOf(call, filteredFlows(call));
    return { ...page, items: page.items.map((flow) => toBody(call.world, flow)) };
  });
  on.get('/organization/:org/points/details/export', (call) => {
    const rows = filteredFlows(call)
      .map((flow) => toBody(call.world, flow))
      .map(({ created_at, member, operation_type, detail, points_change }) => [
        beijingTime(created_at),
        member.nickname,
        member.email,
        operation_type.title,
        detail.remark || detail.title,
        detail.chat_name,
        detail.item_count ?? '',
        points_change,
      ]);
    const day = beijingTime(call.world.time()).slice(0, 10);
    return fileResponse(xlsx([COLUMNS, ...rows], '积分明细'), SPREADSHEET, `积分明细 ${day}.xlsx`);
  });
}
