import { LastSentNote } from '../cards/LastSentNote';
import { resolveLastSentBadge, resolveStepTimeLabel } from '../model/step-labels';
import { ConfirmFrame, InfoCard, ExplanationCard } from './ConfirmFrame';
import styles from './confirm.module.css';
import type { OutreachSendStepNowConfirmModalProps } from './props';

/** Confirms the sending of one approved mail ahead of schedule. */
export function OutreachSendStepNowConfirmModal(props: OutreachSendStepNowConfirmModalProps) {
  const { visible, card, step, busy = false, onCancel, onConfirm } = props;
  if (!visible || !card || !step) return null;
  const recipient = step.contact_name?.trim() || step.contact_id?.trim() || '收件人';
  const time = resolveStepTimeLabel(step, { timezone: card.timezone });
  return (
    <ConfirmFrame
      title="确认立即发送这封邮件？"
      width={460}
      lines={[`${card.company_name ?? ''} · ${recipient}`]}
      busy={busy}
      busyText="发送中..."
      cancelText="暂不发送"
      confirmText="确认立即发送"
      onCancel={onCancel}
      onConfirm={onConfirm}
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
