import { MEMBER_TYPES } from './membership';

/** Points that can be bought separately. */
export const POINTS_PACKAGES = [
  { package_code: 'POINTS_500', package_name: '500 小鱼干', package_price: 50, package_points: 500 },
  { package_code: 'POINTS_1000', package_name: '1,000 小鱼干', package_price: 98, package_points: 1000 },
  { package_code: 'POINTS_3000', package_name: '3,000 小鱼干', package_price: 288, package_points: 3000 },
];

export interface MemberPackage {
  id: number;
  /** Tier and period, such as "basic_monthly". */
  member_key: string;
  member_type: number;
  title: string;
  /** Lines of features; ">", ">>" and ">>>" mark details of the feature above. */
  description: string;
  /** In yuan. */
  member_price: number;
  member_original_price: number;
  /** Points per month. */
  member_points: number;
}

const DESCRIPTIONS = {
  free: ['智能客户挖掘', '>每天可以搜索 20 家公司', '企业档案', '潜客管理'],
  basic: [
    '智能客户挖掘',
    '>>全球公司搜索与筛选',
    '>>联系人与邮箱查询',
    '企业档案 - 新',
    '>>整理产品、资质与案例',
    '智能触达',
    '>同时跟进 20 家潜客',
    '>>开发信撰写与发送',
  ],
  standard: [
    '深度公司背调',
    '>每月赠送 5 次',
    '>>经营、信用与采购分析',
    '海关数据',
    '>>采购商与供应商往来记录',
    '智能触达',
    '>同时跟进 50 家潜客',
    '定时挖掘任务 - 新',
  ],
  premium: [
    '潜客批量导出',
    '>>Excel 表格，含联系人',
    '市场与竞争对手报告',
    '>>采购节奏预测',
    '>>>按海关记录每周更新',
    '多智能体并行 - 新',
    '专属客户经理',
  ],
};
type Tier = Exclude<keyof typeof DESCRIPTIONS, 'free'>;

const TIERS: Record<Tier, { member_type: number; title: string; member_points: number; prices: number[] }> = {
  // Prices: first month, further months, a year.
  basic: { member_type: MEMBER_TYPES.basic, title: '基础会员', member_points: 1000, prices: [39, 58, 468] },
  standard: {
    member_type: MEMBER_TYPES.standard,
    title: '标准会员',
    member_points: 2000,
    prices: [199, 299, 2388],
  },
  premium: {
    member_type: MEMBER_TYPES.premium,
    title: '高级会员',
    member_points: 3000,
    prices: [349, 499, 3855],
  },
};

const PERIODS = ['monthly_discount', 'monthly', 'yearly'];

/** Given to each new account. */
export const WELCOME_POINTS = 50;

export const MEMBER_PACKAGES: readonly MemberPackage[] = [
  {
    id: 1,
    member_key: 'free',
    member_type: MEMBER_TYPES.none,
    title: '免费体验',
    description: DESCRIPTIONS.free.join('\n'),
    member_price: 0,
    member_original_price: 0,
    member_points: WELCOME_POINTS,
  },
  ...Object.entries(TIERS).flatMap(([tier, { prices, ...what }], tierIndex) =>
    PERIODS.map((period, index) => ({
      id: 10 * (tierIndex + 1) + index,
      member_key: `${tier}_${period}`,
      ...what,
      description: DESCRIPTIONS[tier as Tier].join('\n'),
      member_price: prices[index] ?? 0,
      member_original_price: (prices[1] ?? 0) * (period === 'yearly' ? 12 : 1),
    })),
  ),
];

export const packageOf = (key: string): MemberPackage | undefined =>
  MEMBER_PACKAGES.find(({ member_key }) => member_key === key);
export const monthsOf = ({ member_key }: MemberPackage): number => (member_key.endsWith('_yearly') ? 12 : 1);
