import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { OutreachPlanSection } from '../../model/daily-digest';
import { EXAMPLE_ASSISTANTS } from '../example-assistants';
import { EXAMPLE_SECTIONS, exampleDigest, NOTHING_DONE } from './example-digest';
import { OutreachDailySummaryCard } from './OutreachDailySummaryCard';
import type { OutreachDailySummaryCardProps } from './props';

const { handoff, newInPool, continued, returnToSea } = EXAMPLE_SECTIONS;
const noop = () => undefined;

function Summary({
  sections = [handoff, newInPool, continued, returnToSea],
  width = 960,
  ...more
}: Partial<OutreachDailySummaryCardProps> & { sections?: OutreachPlanSection[]; width?: number }) {
  const [collapsed, setCollapsed] = useState(more.collapsed ?? false);
  return (
    <div style={{ width }}>
      <OutreachDailySummaryCard
        summary={exampleDigest(sections)}
        agent={EXAMPLE_ASSISTANTS.working}
        onToggleAgent={() => new Promise((done) => setTimeout(() => done(true), 800))}
        onEditSchedule={noop}
        onFilterByAdvice={noop}
        onOpenEmailRecords={noop}
        canEditAgent
        collapsible
        compactEmptySummary={false}
        onToggleCollapsed={() => setCollapsed(!collapsed)}
        {...more}
        collapsed={collapsed}
      />
    </div>
  );
}
const EMPTY = { summary: exampleDigest([], NOTHING_DONE), collapsible: false, compactEmptySummary: true };

export default {
  title: '每日小结',
  wide: true,
  states: {
    完整: <Summary />,
    收起: <Summary collapsed />,
    只有回复: <Summary sections={[handoff]} />,
    没有回复: <Summary sections={[newInPool, continued]} />,
    无进展也无计划: <Summary summary={exampleDigest([], NOTHING_DONE)} />,
    已暂停: <Summary agent={EXAMPLE_ASSISTANTS.paused} />,
    休息中: <Summary agent={EXAMPLE_ASSISTANTS.resting} />,
    同事的助手: <Summary agent={EXAMPLE_ASSISTANTS.paused} canEditAgent={false} />,
    窄: <Summary width={560} />,
    一行: <Summary {...EMPTY} />,
    '一行，已暂停': <Summary {...EMPTY} agent={EXAMPLE_ASSISTANTS.paused} />,
  },
} satisfies GalleryEntry;
