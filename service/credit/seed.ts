import { ACCOUNTS, ORGANIZATION, type AccountName } from '../account/seed';
import { DAY, HOUR, monthStart } from '../core/clock';
import { defineData } from '../core/world';
import { organizationSeed } from '../team/spent';
import { OPERATIONS, type Operation } from './operations';
import { WELCOME_POINTS } from './packages';
import type { LedgerEntry } from './records';

export const flowNumber = (id: number): string => `LC${String(id).padStart(10, '0')}`;

/** Sample charges, with every format of title, remark and details. */
const SAMPLE_CHARGES: [operation: Operation, points: number, more?: Partial<LedgerEntry>][] = [
  ['客户挖掘', 12],
  ['公司背景调查', 10, { title: 'Müller Werkzeuge GmbH' }],
  ['获取联系人', 3],
  [
    '批量导入潜客',
    20,
    {
      title: '',
      remark: '批量导入广交会名单.xlsx',
      points_details: [{ title: '批量导入广交会名单.xlsx', points: 20, biz_group: 10 }],
    },
  ],
  [
    '市场报告',
    35,
    {
      original_total_points: -50,
      points_details: [
        { title: '市场报告', points: 28, original_points: 40, biz_group: 10 },
        { title: '海关数据', points: 7, original_points: 10, biz_group: 10 },
      ],
    },
  ],
  ['邮件触达', 2, { title: '触达 Nordic Tools AB 消耗' }],
  ['海关数据', 8],
];
const CHARGES = Array.from({ length: 242 }, (_, index) => SAMPLE_CHARGES[index % SAMPLE_CHARGES.length]!);

export const ledgerEntries = defineData('points-ledger', ({ ago, world }): LedgerEntry[] => {
  let id = 0;
  const flow = (
    user: AccountName,
    operation: Operation,
    total_points: number,
    age: number,
    more: Partial<LedgerEntry> = {},
  ): LedgerEntry => {
    id += 1;
    const spent = total_points < 0;
    const { biz_group } = OPERATIONS[operation];
    return {
      id,
      flow_no: flowNumber(id),
      user_id: ACCOUNTS[user].user_id,
      org_id: user === 'quota' || user === 'admin' ? ORGANIZATION.id : null,
      purse: 'own',
      operation,
      title: operation,
      remark: '',
      chat_id: null,
      item_count: null,
      total_points,
      created_at: ago(age),
      points_details: spent ? [{ title: operation, points: -total_points, biz_group }] : [],
      ...(spent ? {} : { expire_at: ago(age - 365 * DAY) }),
      ...more,
    };
  };
  const born = Date.parse(ago(0));
  /** An entry within the current month, whatever its date. */
  const ofOrganization = (operation: Operation, points: number, age: number, item_count: number) =>
    flow('quota', operation, points, Math.min(age, born - monthStart(born)), {
      purse: 'organization',
      item_count,
    });
  return [
    flow(
      'complete',
      '充值',
      CHARGES.reduce((sum, [, points]) => sum + points, 0),
      160 * DAY,
    ),
    ...CHARGES.map(([operation, points, more], index) =>
      flow('complete', operation, -points, 13 * DAY + index * 14 * HOUR, more),
    ),
    flow('complete', '会员每月赠送', 3000, 62 * DAY),
    flow('complete', '会员每月赠送', 3000, 31 * DAY),
    flow('complete', '客户挖掘', -420, 12 * DAY),
    flow('complete', '公司背景调查', -60, 6 * DAY),
    flow('complete', '会员每月赠送', 3000, 1 * DAY),
    flow('complete', '获取联系人', -45, 20 * HOUR),
    flow('complete', '客户挖掘', -180, 2 * HOUR),
    flow('newcomer', '新用户赠送', WELCOME_POINTS, 0),
    flow('quota', '新用户赠送', WELCOME_POINTS, 200 * DAY),
    flow('nopoints', '会员每月赠送', 1000, 10 * DAY),
    flow('nopoints', '客户挖掘', -1000, 1 * DAY),
    flow('expired', '会员每月赠送', 260, 37 * DAY),
    flow('admin', '会员每月赠送', 6000, 3 * DAY),
    flow('admin', '充值', 8000, 40 * DAY, { purse: 'organization' }),
    ofOrganization('客户挖掘', -200, 3 * DAY, 200),
    ofOrganization('公司背景调查', -60, 5 * HOUR, 6),
    flow('invited', '新用户赠送', WELCOME_POINTS, 200 * DAY),
    flow('nophone', '新用户赠送', WELCOME_POINTS, 3 * DAY),
    flow('password', '会员每月赠送', 2000, 5 * DAY),
    flow('many', '会员每月赠送', 6000, 5 * DAY),
    flow('unlimited', '客户挖掘', -120, 4 * HOUR),
    flow('unlimited', '会员每月赠送', 3000, 30 * DAY),
    ...organizationSeed(world, born).map(({ operation, points, age, more }) =>
      flow('admin', operation, points, age, { purse: 'organization', ...more }),
    ),
  ];
});
