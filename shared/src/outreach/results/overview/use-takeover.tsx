import { useState } from 'react';
import { useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { takeOutreachHumanTakeover } from '../../calls/members';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { OutreachPoolMember } from '../../model/member';
import { OutreachTakeoverDialog } from '../../workbench/dialogs/OutreachTakeoverDialog';

const COPY = {
  confirm: '确认接管',
  busy: '处理中…',
  hint: '当前潜客未执行的触达任务将取消，公司移回「全部潜客」，请在自己的邮箱完成后续沟通。',
};

/** Transfers a company from the assistant to the user. */
export function useTakeover(agentId: number | null, member: OutreachPoolMember, onDone: () => void) {
  const toast = useToast();
  const [state, setState] = useState<'open' | 'busy' | null>(null);
  const takeOver = async (tagIds: number[]) => {
    if (!agentId) return;
    setState('busy');
    const response = await takeOutreachHumanTakeover(agentId, member.company_basic_id, tagIds);
    if (response.error !== undefined) {
      setState('open');
      return toast.showErrorNotice(response, { fallback: '人工接管失败' });
    }
    setState(null);
    toast.success('已移出触达池并转为人工跟进');
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId });
    emitCrossPlatformEvent('customer:refreshCompanies');
    onDone();
  };
  const dialog = state ? (
    <OutreachTakeoverDialog
      members={[member]}
      isBatch={false}
      busy={state === 'busy'}
      copy={COPY}
      onClose={() => setState(null)}
      onConfirm={takeOver}
    />
  ) : null;
  return { open: () => setState('open'), dialog };
}
