import type { KbAudienceProposals } from '@/knowledge-base/api/records';
import { SECOND } from '../core/clock';
import type { World } from '../core/world';
import { findMarkets } from '../prospects/markets';
import { LAMPS, type Trade } from '../trade/example';
import { strengthsText } from '../trade/sentences';
import { tradeOf } from '../trade/trade';
import { baseOf } from './knowledge-base';
import { isBuilding } from './build/start';
import { changedAt, filesOf } from './files';

/** The proposals for the sample company, which sells lamps. They include incomplete and unusual ones. */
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
  // Two markets in one entry.
  {
    id: 'camping-na',
    title: '北美露营灯渠道',
    summary: '旺季在四到八月',
    reason: '产品通过 FCC，可以直接供货',
    priorityTier: '其次',
    priorityLevel: 'secondary',
    countries: ['美国、加拿大'],
    product: '充电露营灯',
    companyTypes: ['进口商', '经销商'],
    headcountRanges: ['51-200', '201-500'],
  },
  {
    id: 'project-ae',
    title: '中东工程照明承包商',
    summary: '单次用量大，重视交期',
    countries: ['阿联酋', '沙特阿拉伯'],
    product: 'LED 筒灯',
    companyTypes: ['采购商'],
    headcountRanges: ['51-200'],
    extraDescription: '有在建酒店或商场项目',
  },
  // Without a title.
  {
    id: 'nameless',
    title: '',
    countries: ['法国'],
    product: '太阳能庭院灯',
    companyTypes: ['进口商'],
    headcountRanges: [],
  },
  {
    id: 'chain-gb',
    title: '英国家居连锁的自有品牌采购，以及为它们供货的进口商',
    summary: '需要自有品牌包装',
    countries: ['英国'],
    product: 'LED 台灯',
    companyTypes: ['经销商'],
    headcountRanges: ['201-500', '501-1000'],
  },
];
/** One proposal per market, starting with the company's current markets. */
function proposalsFor(trade: Trade) {
  const [{ name }] = trade.goods;
  const markets = [...new Set([...trade.markets, ...findMarkets('德国、美国、法国')])].slice(0, 4);
  return markets.map((market, index) => ({
    id: `importer-${market.code.toLowerCase()}`,
    title: `${market.name}${name}${index % 2 ? '批发商' : '进口商'}`,
    summary: `近一年从中国进口过${name}`,
    reason: trade.markets.includes(market) ? '你的资料里提到了这个市场' : '进口量大，适合作为下一个市场',
    priorityTier: index ? '其次' : '优先',
    priorityLevel: index ? 'secondary' : 'primary',
    countries: [market.name],
    product: trade.goods
      .slice(0, 3)
      .map((goods) => goods.name)
      .join('、'),
    companyTypes: ['进口商', '经销商'],
    headcountRanges: ['11-50', '51-200'],
    sellingPoints: strengthsText(trade),
    priorityRules: { p1: '近三个月有进口记录', p2: `在售${name}`, p3: '其他' },
    targetTitles: ['采购经理'],
  }));
}

/** Time needed to generate the proposals after the profile was written. */
const GENERATION_TIME = 6 * SECOND;

/** Proposed audiences, generated from the ideal customer profile. */
export function audiencesOf(world: World, owner: string): KbAudienceProposals {
  const profile = filesOf(world, owner).find(({ path }) => path.endsWith('/ideal-customer-profile.md'));
  const isGenerating = profile && world.clock.now() - Date.parse(changedAt(profile)) < GENERATION_TIME;
  const isReady = profile && !isGenerating;
  const status = isReady ? 'ready' : isGenerating || isBuilding(world, owner) ? 'generating' : 'not_ready';
  const trade = tradeOf(world, owner);
  const areGoodsKnown = !trade.isExample;
  const isSampleCompany = trade.goods === LAMPS.goods;
  const presets = isSampleCompany ? PRESETS : areGoodsKnown ? proposalsFor(trade) : [];
  return {
    status,
    presets: isReady ? presets : [],
    kbTitle: baseOf(world, owner)?.displayName ?? null,
    sourceUpdatedAt: profile ? changedAt(profile) : null,
  };
}
