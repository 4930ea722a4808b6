import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { busyKeys } from '../board/busy-key';
import { EXAMPLE_MEMBERS } from '../example-members';
import { PoolCompactWidthProvider } from './compact';
import { PoolCard } from './PoolCard';
import type { CardActions, PoolCardProps } from './props';

const noop = () => undefined;
const ACTIONS: CardActions = {
  onToggleSelect: noop,
  onOpenDetail: noop,
  onHumanTakeover: noop,
  onReturnToSea: noop,
  onAdjustPlan: noop,
  onPause: noop,
  onOpenEmailRecords: noop,
  onApproveAll: noop,
  onApproveStep: noop,
  onCancelStep: noop,
  onSendStepNow: noop,
  onSendCardNow: noop,
  onResolved: noop,
};
type Name = keyof typeof EXAMPLE_MEMBERS;

/** Shows each card in the wide and the compact (560 px) layout. */
function BothLayouts({ name, ...more }: { name: Name } & Partial<PoolCardProps>) {
  const [checked, setChecked] = useState(false);
  const actions = { ...ACTIONS, onToggleSelect: () => setChecked(!checked) };
  const props: PoolCardProps = {
    member: EXAMPLE_MEMBERS[name],
    agentId: 21,
    actions,
    readOnly: false,
    checked,
    highlighted: false,
    batchStatus: undefined,
    busyKey: '',
    ...more,
  };
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 24, alignItems: 'start' }}>
      <div style={{ width: 960 }}>
        <PoolCard {...props} />
      </div>
      <div style={{ width: 560 }}>
        <PoolCompactWidthProvider width={560}>
          <PoolCard {...props} />
        </PoolCompactWidthProvider>
      </div>
    </div>
  );
}
const { plan } = EXAMPLE_MEMBERS.approval;

export default {
  title: '触达池卡片',
  wide: true,
  states: {
    推荐入池: <BothLayouts name="proposed" />,
    不能入池: <BothLayouts name="blocked" />,
    客户已回复: <BothLayouts name="answered" />,
    没有回复: <BothLayouts name="silent" />,
    规划失败: <BothLayouts name="unplanned" />,
    待审批: <BothLayouts name="approval" />,
    正在批准一步: <BothLayouts name="approval" busyKey={plan ? busyKeys.approveStep(plan, 'first') : ''} />,
    整个计划待确认: <BothLayouts name="wholePlan" />,
    结束待确认: <BothLayouts name="end" />,
    '暂停中待审批，名称很长': <BothLayouts name="pausedApproval" />,
    '进行中，每种步骤': <BothLayouts name="running" />,
    同事的助手: <BothLayouts name="running" readOnly />,
    已暂停: <BothLayouts name="paused" />,
    已完成: <BothLayouts name="completed" highlighted />,
    重新规划: <BothLayouts name="adjusting" />,
    批量处理中: <BothLayouts name="approval" batchStatus="running" />,
    等待批量处理: <BothLayouts name="approval" batchStatus="waiting" />,
    待规划: <BothLayouts name="joined" />,
  },
} satisfies GalleryEntry;
