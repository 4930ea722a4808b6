import { Sparkles } from 'lucide-react';
import { useEffect, useState } from 'react';
import { formatCount } from '@/platform/format-count';
import { useOutreachContext } from '../../../store';
import { FlowCard } from '../../flow/FlowCard';
import { FlowPreview, FlowArrow } from '../../flow/FlowPreview';
import { OutreachProspectPreviewModal } from '../OutreachProspectPreviewModal';

interface PoolFlowProps {
  seaName: string;
  seaGroupId: number | null;
  seaGroupTotal: number | null;
  poolName: string;
  /** Null for a new assistant, which has no pool yet. */
  agentId: number | null;
  poolTotal: number | null;
  readOnly: boolean;
}

/** Shows how companies move from the group into the assistant's pool, with a button to fill the pool now. */
export function PoolFlow(props: PoolFlowProps) {
  const { seaName, seaGroupId, seaGroupTotal, poolName, agentId, poolTotal, readOnly } = props;
  const [previewed, setPreviewed] = useState<'sea' | 'pool' | null>(null);
  const isPoolFillGenerating = useOutreachContext(
    ({ poolFillAgentIds }) => agentId !== null && poolFillAgentIds.includes(agentId),
  );
  const isSaving = useOutreachContext(({ editor }) => Boolean(editor?.saving));
  const fillPool = useOutreachContext((state) => state.fillPool);
  const followPoolFill = useOutreachContext((state) => state.followPoolFill);
  useEffect(() => {
    if (agentId) void followPoolFill(agentId);
  }, [agentId, followPoolFill]);
  return (
    <>
      <FlowPreview>
        <FlowCard
          title={seaName}
          caption="多个助手共享"
          tone="brand"
          picture="group"
          count={seaGroupTotal === null ? null : `共 ${formatCount(seaGroupTotal)} 条`}
          label={`预览${seaName}潜客`}
          onPress={() => setPreviewed('sea')}
        />
        <FlowArrow
          above="画像：地区/产品/类型"
          below="开始工作时分配至"
          action={
            agentId
              ? {
                  label: '按照下方条件补池',
                  Icon: Sparkles,
                  isBusy: isPoolFillGenerating,
                  disabled: readOnly || isPoolFillGenerating || isSaving,
                  onPress: () => void fillPool(agentId, { saveFirst: true }),
                }
              : undefined
          }
        />
        <FlowCard
          title={poolName}
          caption="当前助手触达中"
          tone="pool"
          picture="person"
          count={poolTotal === null ? null : `${formatCount(poolTotal)} 条`}
          label={`预览${poolName}潜客`}
          disabled={!agentId}
          onPress={() => setPreviewed('pool')}
        />
      </FlowPreview>
      {previewed ? (
        <OutreachProspectPreviewModal
          title={previewed === 'pool' ? poolName : seaName}
          seaGroupId={previewed === 'sea' ? seaGroupId : null}
          agentId={previewed === 'pool' ? agentId : null}
          onClose={() => setPreviewed(null)}
        />
      ) : null}
    </>
  );
}
