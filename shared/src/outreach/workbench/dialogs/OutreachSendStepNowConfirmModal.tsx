import { useBoard } from '../board/board-context';
import type { DialogOf } from '../board/dialog';
import { LastSentNote } from '../cards/LastSentNote';
import { resolveLastSentBadge, resolveStepTimeLabel } from '../model/step-labels';
import { ConfirmFrame, ExplanationCard, InfoCard } from './ConfirmFrame';
import styles from './confirm.module.css';
import { useDialog } from './use-dialog';

/** Confirms the sending of one approved mail ahead of schedule. */
export function OutreachSendStepNowConfirmModal({
  dialog: { card, step },
}: {
  dialog: DialogOf<'sendStep'>;
}) {
  const { memberActions } = useBoard();
  const { isBusy, close } = useDialog();
  const recipient = step.contact_name?.trim() || step.contact_id?.trim() || '收件人';
  const time = resolveStepTimeLabel(step, { timezone: card.timezone });
  return (
    <ConfirmFrame
      title="确认立即发送这封邮件？"
      width={460}
      lines={[`${card.company_name ?? ''} · ${recipient}`]}
      busy={isBusy}
      busyText="发送中..."
      secondaryText="暂不发送"
      confirmText="确认立即发送"
      onCancel={close}
      onConfirm={() => {
        close();
        void memberActions.sendStep(card, step.step_key ?? '');
      }}
    >
      <InfoCard title="将跳过规划时间窗直接发出">
        {step.subject ? (
          <p className={styles.subject}>
            邮件主题：<b>{step.subject}</b>
          </p>
        ) : null}
        {time ? <p>原定发送：{time}</p> : null}
        <div>
          <LastSentNote badge={resolveLastSentBadge(step.last_sent_at)} />
        </div>
      </InfoCard>
      <ExplanationCard
        lines={[
          '确认后将忽略工作时间段限制立即发出，发信后不可撤回；同公司其余已批准跟进邮件仍保持原规划时间发送。',
        ]}
      />
    </ConfirmFrame>
  );
}
