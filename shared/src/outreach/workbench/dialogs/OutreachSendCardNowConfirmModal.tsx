import { summarizeSendablePendingEmails } from '../../approval/sendable-mails';
import { useBoard } from '../board/board-context';
import type { DialogOf } from '../board/dialog';
import { ConfirmFrame, ExplanationCard, InfoCard } from './ConfirmFrame';
import { useDialog } from './use-dialog';

/** Confirms the immediate sending of each contact's first approved mail at one company. */
export function OutreachSendCardNowConfirmModal({ dialog: { card } }: { dialog: DialogOf<'sendCard'> }) {
  const { memberActions } = useBoard();
  const { isBusy, close } = useDialog();
  const mails = summarizeSendablePendingEmails(card);
  const count = mails.firstStepKeys.length;
  return (
    <ConfirmFrame
      title={`确认立即发送（${count} 封首封邮件）？`}
      lines={[card.company_name]}
      busy={isBusy}
      busyText="发送中..."
      secondaryText="暂不发送"
      confirmText={`确认立即发送 (${count}封)`}
      onCancel={close}
      onConfirm={() => {
        close();
        void memberActions.sendCard(card);
      }}
    >
      <InfoCard title={`将对 ${count} 位联系人立即发出首封已审批邮件`}>
        {mails.contactSummary ? (
          <p>
            收件人：<b>{mails.contactSummary}</b>
          </p>
        ) : null}
        {mails.timing ? <p>{mails.timing}</p> : null}
      </InfoCard>
      <ExplanationCard
        title="为什么只立即发首封 & 注意事项？"
        lines={[
          mails.hasFollowUpEmails &&
            '• 同位联系人只有最早一封已审批邮件会立即发出，后续跟进邮件仍按原规划时间发送，避免同日高频骚扰；',
          '• 忽略规划时间与工作时间窗限制；若同时向多位联系人发信，将按约 15 秒间隔依次发出，发出后不可撤回。',
        ]}
      />
    </ConfirmFrame>
  );
}
