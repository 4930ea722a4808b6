import type { KbAudienceProposals } from '@/knowledge-base/api/records';
import type { World } from '../core/world';
import { baseOf } from './base';
import { isBuilding } from './build/start';
import { changedAt, filesOf } from './files';

const PRESETS = [
  {
    id: 'wholesale-de',
    title: '德国灯具批发商',
    summary: '补货稳定，看重认证',
    reason: '与现有客户最接近，ENEC 办好后可提价',
    priorityTier: '优先',
    priorityLevel: 'primary',
    countries: ['德国', '奥地利'],
    product: 'LED 筒灯、磁吸轨道灯',
    companyTypes: ['进口商', '经销商'],
    headcountRanges: ['11-50', '51-200'],
    sellingPoints: '30 天交货，300 件起订',
    extraDescription: '有自己的仓库',
    priorityRules: { p1: '已从中国进口', p2: '有灯具分类', p3: '其他' },
    targetTitles: ['采购经理'],
  },
  {
    id: 'outdoor-pl',
    title: '波兰户外用品电商',
    summary: '旺季前集中采购',
    countries: ['波兰'],
    product: '充电露营灯/太阳能庭院灯',
    companyTypes: ['贸易商'],
    headcountRanges: ['11-50'],
  },
];

/** Audiences drawn from the ideal customer's profile. */
export function audiencesOf(world: World, owner: string): KbAudienceProposals {
  const profile = filesOf(world, owner).find(({ path }) => path.endsWith('/ideal-customer-profile.md'));
  const status = profile ? 'ready' : isBuilding(world, owner) ? 'generating' : 'not_ready';
  return {
    status,
    presets: profile ? PRESETS : [],
    kbTitle: baseOf(world, owner)?.displayName ?? null,
    sourceUpdatedAt: profile ? changedAt(profile) : null,
  };
}
