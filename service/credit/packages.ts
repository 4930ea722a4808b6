import { MEMBER_TYPES } from './membership';
import tiers from './tiers.json?raw';

/** Points that can be bought separately. */
export const POINTS_PACKAGES = [
  { package_code: 'POINTS_500', package_name: '500 小鱼干', package_price: 50, package_points: 500 },
  { package_code: 'POINTS_1000', package_name: '1,000 小鱼干', package_price: 98, package_points: 1000 },
  { package_code: 'POINTS_3000', package_name: '3,000 小鱼干', package_price: 288, package_points: 3000 },
];

/** What is sold for each tier. Prices: first month, further months, a year. */
const TIERS = JSON.parse(tiers) as {
  tier: string;
  member_type: number;
  title: string;
  member_points: number;
  prices: [number, number, number];
  features: string[];
}[];

const PERIODS = ['monthly_discount', 'monthly', 'yearly'];

/** Given to each new account. */
export const WELCOME_POINTS = 50;

/** The description has lines of features; ">", ">>" and ">>>" mark details of the feature above. Prices are in yuan, points per month. */
export const MEMBER_PACKAGES = [
  {
    id: 1,
    member_key: 'free',
    member_type: MEMBER_TYPES.none,
    title: '免费体验',
    description: '智能客户挖掘\n>每天可以搜索 20 家公司\n企业档案\n潜客管理',
    member_price: 0,
    member_original_price: 0,
    member_points: WELCOME_POINTS,
  },
  ...TIERS.flatMap(({ tier, prices, features, ...what }, tierIndex) =>
    PERIODS.map((period, index) => ({
      id: 10 * (tierIndex + 1) + index,
      member_key: `${tier}_${period}`,
      ...what,
      description: features.join('\n'),
      member_price: prices[index]!,
      member_original_price: prices[1] * (period === 'yearly' ? 12 : 1),
    })),
  ),
];

export type MemberPackage = (typeof MEMBER_PACKAGES)[number];

export const packageOf = (key: string): MemberPackage | undefined =>
  MEMBER_PACKAGES.find(({ member_key }) => member_key === key);
export const monthsOf = ({ member_key }: MemberPackage): number => (member_key.endsWith('_yearly') ? 12 : 1);
