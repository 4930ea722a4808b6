import { ConfirmFrame, InfoCard, OptionBox, ExplanationCard } from './ConfirmFrame';
import type { OutreachBatchSendNowConfirmModalProps } from './props';

/** Confirms the immediate sending of the first approved mails of several companies. */
export function OutreachBatchSendNowConfirmModal(props: OutreachBatchSendNowConfirmModalProps) {
  const { visible, companyCount, skippedCount, pausedCount, firstEmailCount, busy = false } = props;
  const { hasFollowUpEmails, resumePaused, onToggleResumePaused, onCancel, onConfirm } = props;
  if (!visible || companyCount <= 0) return null;
  const isPaused = pausedCount > 0;
  return (
    <ConfirmFrame
      title={`批量立即发送（${companyCount} 家公司）`}
      lines={[`将提前立即发出各公司已审批的首封邮件（约 ${firstEmailCount} 封）`]}
      busy={busy}
      busyText="提交中..."
      confirmText={`${isPaused && resumePaused ? '恢复并' : '确认'}立即发送 (${firstEmailCount}封)`}
      onCancel={onCancel}
      onConfirm={onConfirm}
    >
      <InfoCard title="批量立即发出已审批首封邮件">
        <p>已选 {companyCount} 家可发公司，将为每位联系人立即发出最早一封已审批邮件，忽略工作时间窗限制。</p>
        {skippedCount > 0 ? <p>已自动跳过 {skippedCount} 家无待立即发送邮件的潜客。</p> : null}
      </InfoCard>
      {isPaused ? (
        <OptionBox
          title={`同时恢复 ${pausedCount} 家已暂停公司的触达后一并立即发送`}
          hint="仅自动恢复公司级暂停；若助手整体已暂停或未绑定发信邮箱，仍会跳过并在结果中提示。"
          checked={resumePaused}
          disabled={busy}
          onToggle={onToggleResumePaused}
        />
      ) : null}
      <ExplanationCard
        title="为什么只立即发首封 & 为何错峰发出？"
        lines={[
          hasFollowUpEmails
            ? '• 同位联系人只有最早一封已审批邮件会立即发出，后续跟进邮件仍按原规划时间推进，避免同日骚扰；'
            : '• 每位联系人仅立即发出最早一封已审批邮件；',
          '• 多家公司会在后台每隔约 15 秒错峰发出一封，保护您的发信邮箱信誉（发出后不可撤回）。',
        ]}
      />
    </ConfirmFrame>
  );
}
