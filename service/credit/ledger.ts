import { ACCOUNTS } from '../account/seed';
import { Refusal } from '../core/answers';
import { DAY, HOUR } from '../core/clock';
import { part, type World } from '../core/world';

/** One entry of a user's points; the balance is always their sum. */
export interface PointsFlow {
  id: number;
  user_id: string;
  flow_no: string;
  title: string;
  total_points: number;
  original_total_points?: number;
  created_at: string;
  expire_at?: string;
  points_details: { title: string; points: number; original_points?: number; biz_group: number }[];
}

export const pointsFlows = part('points-flows', ({ ago }): PointsFlow[] => {
  let id = 0;
  const flow = (
    user: keyof typeof ACCOUNTS,
    title: string,
    total_points: number,
    since: number,
  ): PointsFlow => {
    id += 1;
    const spent = total_points < 0;
    return {
      id,
      user_id: ACCOUNTS[user].user_id,
      flow_no: `LC${String(id).padStart(10, '0')}`,
      title,
      total_points,
      created_at: ago(since),
      points_details: spent
        ? [{ title, points: -total_points, biz_group: title.includes('背') ? 20 : 10 }]
        : [],
      ...(spent ? {} : { expire_at: ago(since - 365 * DAY) }),
    };
  };
  return [
    flow('complete', '会员每月赠送', 3000, 62 * DAY),
    flow('complete', '会员每月赠送', 3000, 31 * DAY),
    flow('complete', '客户挖掘', -420, 12 * DAY),
    flow('complete', '公司背景调查', -60, 6 * DAY),
    flow('complete', '会员每月赠送', 3000, 1 * DAY),
    flow('complete', '获取联系人', -45, 20 * HOUR),
    flow('complete', '客户挖掘', -180, 2 * HOUR),
    flow('newcomer', '新用户赠送', 50, 0),
    flow('quota', '新用户赠送', 50, 200 * DAY),
    flow('nopoints', '会员每月赠送', 1000, 10 * DAY),
    flow('nopoints', '客户挖掘', -1000, 1 * DAY),
    flow('expired', '会员每月赠送', 260, 37 * DAY),
    flow('admin', '会员每月赠送', 6000, 3 * DAY),
    flow('invited', '新用户赠送', 50, 200 * DAY),
    flow('nophone', '新用户赠送', 50, 3 * DAY),
    flow('password', '会员每月赠送', 2000, 5 * DAY),
  ];
});

export const balanceOf = (world: World, user_id: string): number =>
  world
    .get(pointsFlows)
    .filter((flow) => flow.user_id === user_id)
    .reduce((sum, flow) => sum + flow.total_points, 0);

/** Books what something cost, or refuses with the code that makes the client offer a recharge. */
export function spendPoints(
  world: World,
  user_id: string,
  title: string,
  points: number,
  biz_group = 10,
): void {
  if (balanceOf(world, user_id) < points) throw new Refusal(402, '小鱼干不足', 40001);
  bookPoints(world, user_id, title, -points, [{ title, points, biz_group }]);
}

export function bookPoints(
  world: World,
  user_id: string,
  title: string,
  total_points: number,
  points_details: PointsFlow['points_details'] = [],
): void {
  const id = world.nextId('points-flow');
  const flow_no = `LC${String(id).padStart(10, '0')}`;
  const created_at = world.time();
  world.get(pointsFlows).push({ id, user_id, flow_no, title, total_points, created_at, points_details });
}
