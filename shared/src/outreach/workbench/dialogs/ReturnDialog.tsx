import { useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { GeneralTextInput } from '@/design/controls/field';
import { showGlobalToast } from '@/design/theme';
import { useBoard } from '../board/board-context';
import type { DialogOf } from '../board/dialog';
import { resolvePoolAdvice } from '../model/reviews';
import { LeavePoolFrame } from './LeavePoolFrame';
import { useConfirmedBatch } from './use-confirmed-batch';
import { useDialog } from './use-dialog';

const useReasonDraft = defineDraft<string>('return', (reason) => reason || null);

/** Returns companies to 公海, where colleagues can find them. The required reason is stored with them. */
export function ReturnDialog({ dialog: { members, agentId } }: { dialog: DialogOf<'return'> }) {
  const { memberActions } = useBoard();
  const runConfirmed = useConfirmedBatch();
  const { isBusy, close } = useDialog();
  const [tagIds, setTagIds] = useState<number[]>([]);
  const [company] = members;
  // A batch is recognized by its first company and its size.
  const draftKey = `${company?.company_basic_id}_${members.length}`;
  const { value: reason = '', save, discard } = useReasonDraft(draftKey);
  const isBatch = agentId === null;

  const confirm = async () => {
    const text = reason.trim();
    if (!text) return showGlobalToast('请填写退回原因', 'warning');
    if (!isBatch) {
      // On failure the dialog stays open with the reason.
      if (company && (await memberActions.returnToSea(company, agentId, text, tagIds))) discard();
      return;
    }
    discard();
    close();
    runConfirmed({
      jobs: [{ action: 'return_to_sea', label: '退回公海', reason: text, members, companyTagIds: tagIds }],
      fingerprintOf: (member) => (resolvePoolAdvice(member).kind === 'handoff' ? 'replied' : 'silent'),
      skipReason: '客户刚刚回复，或计划有变动',
    });
  };
  return (
    <LeavePoolFrame
      members={members}
      title={isBatch ? '批量退回公海' : '手动退回公海'}
      hint={
        isBatch
          ? `已选择 ${members.length} 家潜客，请填写退回原因（必填）。`
          : '请填写退回公海原因（必填），未执行的触达任务将被取消。'
      }
      busy={isBusy}
      confirmText="确认退回"
      tagIds={tagIds}
      onTagsChange={setTagIds}
      onClose={() => {
        discard();
        close();
      }}
      onConfirm={() => void confirm()}
    >
      <GeneralTextInput
        value={reason}
        onChangeText={save}
        placeholder="请输入退回原因"
        accessibilityLabel="退回原因"
        editable={!isBusy}
        multiline
        minHeight={84}
      />
    </LeavePoolFrame>
  );
}
