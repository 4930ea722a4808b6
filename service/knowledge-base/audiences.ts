import type { KbAudienceProposals } from '@/knowledge-base/api/records';
import { SECOND, type World } from '../core';
import { LAMPS, tradeOf, type Trade } from '../trade/trade';
import presets from './audiences.json?raw';
import { baseOf } from './knowledge-base';
import { isBuilding } from './build/start';
import { changedAt, filesOf } from './files';

/** The proposals for the sample company, which sells lamps. One names two markets in one entry, one has no title. */
const PRESETS = JSON.parse(presets) as object[];

/** The examples for any other company: they name its goods if these are known, and nothing that would need an analysis. */
const examplesFor = ({ goods: [{ name }], isUnknown }: Trade) =>
  ['德国', '美国', '法国'].map((country, index) => ({
    id: `example-${index}`,
    title: `示例：${country}的进口商`,
    summary: '本地演示不会分析资料，请按需要修改',
    countries: [country],
    product: isUnknown ? null : name,
    companyTypes: ['进口商', '经销商'],
    headcountRanges: ['11-50', '51-200'],
  }));

/** Time needed to generate the proposals after the profile was written. */
const GENERATION_TIME = 6 * SECOND;

/** The proposed audiences, which follow the ideal customer profile. */
export function audiencesOf(world: World, owner: string): KbAudienceProposals {
  const profile = filesOf(world, owner).find(({ path }) => path.endsWith('/ideal-customer-profile.md'));
  const isGenerating = profile && world.clock.now() - Date.parse(changedAt(profile)) < GENERATION_TIME;
  const isReady = profile && !isGenerating;
  const status = isReady ? 'ready' : isGenerating || isBuilding(world, owner) ? 'generating' : 'not_ready';
  const trade = tradeOf(world, owner);
  const proposals = trade === LAMPS ? PRESETS : examplesFor(trade);
  return {
    status,
    presets: isReady ? proposals : [],
    kbTitle: baseOf(world, owner)?.displayName ?? null,
    sourceUpdatedAt: profile ? changedAt(profile) : null,
  };
}
