import { useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { GeneralTextInput } from '@/design/controls/field';
import { showGlobalToast } from '@/design/theme';
import { LeavePoolFrame } from './LeavePoolFrame';
import type { OutreachReturnToSeaDialogProps } from './props';

/** Stored by company; for several companies by the first one and their number. */
const useReasonDraft = defineDraft<string>('return', (reason) => reason || null);

/** Returns companies to 公海, where colleagues can find them. The required reason is stored with them. */
export function OutreachReturnToSeaDialog(props: OutreachReturnToSeaDialogProps) {
  const { members, isBatch, busy = false, onClose, onConfirm } = props;
  const [tagIds, setTagIds] = useState<number[]>([]);
  const {
    value: reason = '',
    save: setReason,
    discard,
  } = useReasonDraft(`${members[0]?.company_basic_id}_${members.length}`);
  return (
    <LeavePoolFrame
      members={members}
      title={isBatch ? '批量退回公海' : '手动退回公海'}
      hint={
        isBatch
          ? `已选择 ${members.length} 家潜客，请填写退回原因（必填）。`
          : '请填写退回公海原因（必填），未执行的触达任务将被取消。'
      }
      busy={busy}
      confirmText="确认退回"
      tagIds={tagIds}
      onTagsChange={setTagIds}
      onClose={() => {
        discard();
        onClose();
      }}
      onConfirm={() => {
        if (!reason.trim()) return showGlobalToast('请填写退回原因', 'warning');
        void onConfirm(reason.trim(), tagIds).then((isDone) => isDone && discard());
      }}
    >
      <GeneralTextInput
        value={reason}
        onChangeText={setReason}
        placeholder="请输入退回原因"
        accessibilityLabel="退回原因"
        editable={!busy}
        multiline
        minHeight={84}
      />
    </LeavePoolFrame>
  );
}
