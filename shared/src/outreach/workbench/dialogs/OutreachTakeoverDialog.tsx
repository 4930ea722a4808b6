import { useState } from 'react';
import { LeavePoolFrame } from './LeavePoolFrame';
import type { OutreachPoolMember } from '../../model/member';

interface OutreachTakeoverDialogProps {
  members: readonly OutreachPoolMember[];
  isBatch: boolean;
  busy: boolean;
  /** Other texts, for the prospect overview. */
  copy?: { confirm: string; busy: string; hint: string };
  onClose: () => void;
  onConfirm: (companyTagIds: number[]) => unknown;
}

/** Removes companies from their pool, to be contacted by the user instead of the assistant. */
export function OutreachTakeoverDialog(props: OutreachTakeoverDialogProps) {
  const { members, isBatch, busy, copy, onClose, onConfirm } = props;
  const [tagIds, setTagIds] = useState<number[]>([]);
  return (
    <LeavePoolFrame
      members={members}
      title={isBatch ? '批量人工接管' : '人工接管'}
      hint={
        copy?.hint ??
        (isBatch
          ? `已选择 ${members.length} 家潜客，将统一移出触达池并取消未执行任务。`
          : '当前潜客未执行的触达任务将取消，公司移回「全部潜客」。')
      }
      busy={busy}
      confirmText={copy?.confirm ?? '确认移动'}
      busyText={copy?.busy}
      tagIds={tagIds}
      onTagsChange={setTagIds}
      onClose={onClose}
      onConfirm={() => onConfirm(tagIds)}
    />
  );
}
