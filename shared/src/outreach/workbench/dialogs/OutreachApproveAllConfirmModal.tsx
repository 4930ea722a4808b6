import { Spinner } from '@/design/controls/loading';
import { ConfirmFrame, InfoCard, OptionBox, ExplanationCard } from './ConfirmFrame';
import styles from './confirm.module.css';
import type { OutreachApproveAllConfirmModalProps } from './props';

const WHOLE_PLAN_TEXTS = {
  plan: '将确认整个触达计划；邮件仍由你逐封批准后才会发送。',
  end: '将确认结束对这家公司的触达，待审批的邮件不再发送。',
};
const FOLLOW_UPS =
  '同位联系人的多封邮件属于分天递进跟进节奏。为避免短期连发多封造成骚扰或触发邮箱风控，仅立即发送每位联系人的首封邮件，第 2 封及之后的跟进邮件仍按原规划时间发送。';
const ONE_EACH =
  '系统对同位联系人同一轮只支持立即发送 1 封首封邮件（忽略工作时间窗限制），避免同日高频连发触发风控，后续跟进按规划节奏自动推进；邮件发出后不可撤回。';

/** Confirms the approval of all pending steps of a plan, or of one step of a paused company. */
export function OutreachApproveAllConfirmModal(props: OutreachApproveAllConfirmModalProps) {
  const { visible, copy, busy = false, resumeNotice = false, singleStep = false, confirms } = props;
  const { sendImmediately: isNow = false, onToggleSendImmediately, secondaryLabel = '逐条审批' } = props;
  const { tickedCount = 0 } = props;
  if (!visible || !copy) return null;
  const { title, summary, timing, immediateCount, emailCount, hasFollowUpEmails } = copy;
  const nowLabel = resumeNotice
    ? '恢复并立即发送'
    : `批准并立即发送${immediateCount > 0 ? ` (${immediateCount}封)` : ''}`;
  return (
    <ConfirmFrame
      title={title || '全部批准'}
      lines={[summary, !confirms && timing]}
      busy={busy}
      busyText="批准中..."
      confirmText={props.confirmLabel ?? (isNow ? nowLabel : '全部批准')}
      cancelText={secondaryLabel}
      onCancel={props.onCancel}
      onSecondary={props.onSecondary}
      onConfirm={props.onConfirm}
    >
      <InfoCard
        title={isNow ? '批准后优先发送首封邮件' : confirms === 'end' ? '确认后结束触达' : '批准后进入执行'}
      >
        {confirms ? (
          <p>{WHOLE_PLAN_TEXTS[confirms]}</p>
        ) : (
          <p>
            {singleStep ? '将批准这条' : '将一次性批准本卡片的'}
            <b>{singleStep ? '待审批步骤' : '全部待审批步骤'}</b>
            {isNow
              ? '：首封邮件将立即发送（忽略工作时间窗），其余跟进仍按规划时间自动发送；发出后不可撤回。'
              : '，按计划时间由小助手自动发送；发信后不能撤回。'}
          </p>
        )}
        {tickedCount > 0 ? (
          <p className={styles.note}>
            你在卡片上勾选了「立即发送」的 {tickedCount} 封会马上发出，不等计划时间。
          </p>
        ) : null}
        {resumeNotice ? (
          <p className={styles.note}>
            该公司触达已暂停：继续会先恢复触达，
            {confirms ? '再确认。' : isNow ? '再立即发送并调度后续步骤。' : '再批准并按计划发送。'}
          </p>
        ) : null}
      </InfoCard>
      {onToggleSendImmediately && emailCount > 0 ? (
        <OptionBox
          title={`批准后立即发送（共 ${immediateCount} 封首封邮件）`}
          spokenTitle={`批准后立即发送，共 ${immediateCount} 封首封邮件`}
          hint="默认按规划时间发信；勾选后将对每位收件人的最早一封待审批邮件立即发信。"
          checked={isNow}
          disabled={busy}
          onToggle={onToggleSendImmediately}
        />
      ) : null}
      {isNow ? (
        <ExplanationCard
          title="为什么每位联系人只有 1 封会立即发送？"
          lines={[hasFollowUpEmails ? FOLLOW_UPS : ONE_EACH]}
        />
      ) : null}
      <p className={styles.tip}>{props.tip ?? `只想逐条确认？点「${secondaryLabel}」回到卡片上的每一行。`}</p>
      {busy ? (
        <p className={styles.busy}>
          <Spinner size={14} />
          正在批准…
        </p>
      ) : null}
    </ConfirmFrame>
  );
}
