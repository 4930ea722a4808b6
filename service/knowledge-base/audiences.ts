import type { KbAudienceProposals } from '@/knowledge-base/api/records';
import { SECOND, type World } from '../core';
import { findMarkets } from '../prospects/markets';
import { LAMPS, tradeOf, type Trade } from '../trade/trade';
import presets from './audiences.json?raw';
import { baseOf } from './knowledge-base';
import { isBuilding } from './build/start';
import { changedAt, filesOf } from './files';

/** The proposals for the sample company, which sells lamps. One names two markets in one entry, one has no title. */
const PRESETS = JSON.parse(presets) as object[];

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
    sellingPoints: trade.strengths,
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
  const proposals = trade === LAMPS ? PRESETS : trade.isUnknown ? [] : proposalsFor(trade);
  return {
    status,
    presets: isReady ? proposals : [],
    kbTitle: baseOf(world, owner)?.displayName ?? null,
    sourceUpdatedAt: profile ? changedAt(profile) : null,
  };
}
