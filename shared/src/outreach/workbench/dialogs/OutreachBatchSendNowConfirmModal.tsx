import { stepOf } from '../../approval/plan-steps';
import { stepFingerprint } from '../../approval/step-changes';
import { groupPoolBatchSendNowTargets, summarizeSendablePendingEmails } from '../../approval/sendable-mails';
import { hasReplied } from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import { useBoard } from '../board/board-context';
import type { DialogOf } from '../board/dialog';
import { ConfirmFrame, ExplanationCard, InfoCard, OptionBox } from './ConfirmFrame';
import { useConfirmedBatch } from './use-confirmed-batch';
import { useDialog } from './use-dialog';

/** The mails that the batch would send to a company, and whether the customer has replied. */
const fingerprintOf = ({ plan, reviews }: OutreachPoolMember) =>
  [
    hasReplied({ reviews }),
    ...summarizeSendablePendingEmails(plan).firstStepKeys.map((key) =>
      stepFingerprint(stepOf(plan ?? {}, key)),
    ),
  ].join();

/** Confirms the immediate sending of the first approved mails of several companies. */
export function OutreachBatchSendNowConfirmModal({ dialog }: { dialog: DialogOf<'batchSend'> }) {
  const { store } = useBoard();
  const { isBusy, close } = useDialog();
  const runConfirmed = useConfirmedBatch();
  const { members, resumePaused } = dialog;
  const targets = groupPoolBatchSendNowTargets(members);
  const { sendableMembers, skippedMembers, pausedCount, estimatedFirstEmailCount: mailCount } = targets;
  return (
    <ConfirmFrame
      title={`批量立即发送（${sendableMembers.length} 家公司）`}
      lines={[`将提前立即发出各公司已审批的首封邮件（约 ${mailCount} 封）`]}
      busy={isBusy}
      busyText="提交中..."
      confirmText={`${pausedCount && resumePaused ? '恢复并' : '确认'}立即发送 (${mailCount}封)`}
      onCancel={close}
      onConfirm={() => {
        close();
        runConfirmed({
          jobs: [{ action: 'send_now', label: '立即发送', members: sendableMembers, resumePaused }],
          fingerprintOf,
          skipReason: '首封邮件刚刚发出，或计划有变动',
        });
      }}
    >
      <InfoCard title="批量立即发出已审批首封邮件">
        <p>
          已选 {sendableMembers.length}{' '}
          家可发公司，将为每位联系人立即发出最早一封已审批邮件，忽略工作时间窗限制。
        </p>
        {skippedMembers.length ? <p>已自动跳过 {skippedMembers.length} 家无待立即发送邮件的潜客。</p> : null}
      </InfoCard>
      {pausedCount ? (
        <OptionBox
          title={`同时恢复 ${pausedCount} 家已暂停公司的触达后一并立即发送`}
          hint="仅自动恢复公司级暂停；若助手整体已暂停或未绑定发信邮箱，仍会跳过并在结果中提示。"
          checked={resumePaused}
          disabled={isBusy}
          onToggle={() => store.setState({ dialog: { ...dialog, resumePaused: !resumePaused } })}
        />
      ) : null}
      <ExplanationCard
        title="为什么只立即发首封 & 为何错峰发出？"
        lines={[
          targets.hasFollowUpEmails
            ? '• 同位联系人只有最早一封已审批邮件会立即发出，后续跟进邮件仍按原规划时间推进，避免同日骚扰；'
            : '• 每位联系人仅立即发出最早一封已审批邮件；',
          '• 多家公司会在后台每隔约 15 秒错峰发出一封，保护您的发信邮箱信誉（发出后不可撤回）。',
        ]}
      />
    </ConfirmFrame>
  );
}
