import { Spinner } from '@/design/controls/loading';
import { buildApproveAllConfirm } from '../../approval/approve-all';
import { isConfirmedAsWhole, isSent, stepOf, stepsOfPlan } from '../../approval/plan-steps';
import { useBoard } from '../board/board-context';
import type { DialogOf } from '../board/dialog';
import { isPlanApprovalCardPaused } from '../model/pool-status';
import { ConfirmFrame, ExplanationCard, InfoCard, OptionBox } from './ConfirmFrame';
import styles from './confirm.module.css';
import { useDialog } from './use-dialog';

const FOLLOW_UPS =
  '同位联系人的多封邮件属于分天递进跟进节奏。为避免短期连发多封造成骚扰或触发邮箱风控，仅立即发送每位联系人的首封邮件，第 2 封及之后的跟进邮件仍按原规划时间发送。';
const ONE_EACH =
  '系统对同位联系人同一轮只支持立即发送 1 封首封邮件（忽略工作时间窗限制），避免同日高频连发触发风控，后续跟进按规划节奏自动推进；邮件发出后不可撤回。';

/** For a plan, or the end of one, that is confirmed as a whole. */
const WholePlanInfo = ({ isExit, isPaused }: { isExit: boolean; isPaused: boolean }) => (
  <InfoCard title={isExit ? '确认后结束触达' : '批准后进入执行'}>
    <p>
      {isExit
        ? '将确认结束对这家公司的触达，待审批的邮件不再发送。'
        : '将确认整个触达计划；邮件仍由你逐封批准后才会发送。'}
    </p>
    {isPaused ? <p className={styles.note}>该公司触达已暂停：继续会先恢复触达，再确认。</p> : null}
  </InfoCard>
);

function StepsInfo({ dialog, isPaused }: { dialog: DialogOf<'approve'>; isPaused: boolean }) {
  const { stepKey, sendImmediately, immediateStepKeys } = dialog;
  return (
    <InfoCard title={sendImmediately ? '批准后优先发送首封邮件' : '批准后进入执行'}>
      <p>
        {stepKey ? '将批准这条' : '将一次性批准本卡片的'}
        <b>{stepKey ? '待审批步骤' : '全部待审批步骤'}</b>
        {sendImmediately
          ? '：首封邮件将立即发送（忽略工作时间窗），其余跟进仍按规划时间自动发送；发出后不可撤回。'
          : '，按计划时间由小助手自动发送；发信后不能撤回。'}
      </p>
      {immediateStepKeys.length ? (
        <p className={styles.note}>
          你在卡片上勾选了「立即发送」的 {immediateStepKeys.length} 封会马上发出，不等计划时间。
        </p>
      ) : null}
      {isPaused ? (
        <p className={styles.note}>
          该公司触达已暂停：继续会先恢复触达，
          {sendImmediately ? '再立即发送并调度后续步骤。' : '再批准并按计划发送。'}
        </p>
      ) : null}
    </InfoCard>
  );
}

/** The text of the button that returns to the card's steps, and a tip about it. */
function returnTextsOf(isPaused: boolean, stepKey: string | undefined): [text: string, tip: string] {
  if (stepKey) return ['取消', '关闭后可回到卡片，逐行点「批准」继续；未批步骤仍保持待审批。'];
  return isPaused
    ? ['恢复后逐条', '只想逐条确认？点「恢复后逐条」会先恢复触达，再回到卡片逐条批准。']
    : ['逐条审批', '只想逐条确认？点「逐条审批」回到卡片上的每一行。'];
}

/** Confirms the approval of everything pending on a card, or of one step of a paused company. */
export function OutreachApproveAllConfirmModal({ dialog }: { dialog: DialogOf<'approve'> }) {
  const { store, memberActions, resumeCard } = useBoard();
  const { isBusy, close } = useDialog();
  const { card, stepKey, edits, immediateStepKeys } = dialog;
  const isPaused = isPlanApprovalCardPaused(card);
  const copy = buildApproveAllConfirm({
    ...(stepKey
      ? // The user may send a second mail on the same day if he chooses it himself.
        { steps: [stepOf(card, stepKey)], plan: stepsOfPlan(card).filter((step) => !isSent(step)) }
      : { steps: card.steps ?? [], plan: stepsOfPlan(card) }),
    timezone: card.timezone ?? null,
  });
  if (!copy) return null;
  const { title, summary, timing, immediateCount, emailCount, hasFollowUpEmails } = copy;
  // The card also lets the user tick a mail that cannot be sent before an earlier one.
  const sendImmediately = dialog.sendImmediately && immediateCount > 0;
  const isWhole = isConfirmedAsWhole(card) && !stepKey;
  const isExit = isWhole && card.kind === 'exit';

  const approve = () => {
    close();
    if (stepKey)
      void memberActions.approveStep(card, stepKey, {
        edit: edits[stepKey],
        resume: isPaused,
        sendImmediately,
      });
    else
      void memberActions.approveCard(card, { edits, resume: isPaused, sendImmediately, immediateStepKeys });
  };
  const approveText = () => {
    if (sendImmediately && isPaused) return '恢复并立即发送';
    if (sendImmediately)
      return `批准并立即发送 (${new Set([...copy.immediateKeys, ...immediateStepKeys]).size}封)`;
    if (isExit) return '确认结束';
    return isPaused ? '恢复并批准' : '全部批准';
  };
  /** Closes the dialog, so that the user can approve the card's steps one by one. */
  const returnToSteps = () => {
    close();
    if (isPaused && !stepKey) void resumeCard(card);
  };
  const [returnText, tip] = returnTextsOf(isPaused, stepKey);
  return (
    <ConfirmFrame
      title={isPaused ? '恢复触达并批准' : title}
      lines={[summary, !isWhole && timing]}
      busy={isBusy}
      busyText="批准中..."
      confirmText={approveText()}
      secondaryText={returnText}
      onCancel={close}
      onSecondary={returnToSteps}
      onConfirm={approve}
    >
      {isWhole ? (
        <WholePlanInfo isExit={isExit} isPaused={isPaused} />
      ) : (
        <StepsInfo dialog={{ ...dialog, sendImmediately }} isPaused={isPaused} />
      )}
      {!isWhole && emailCount ? (
        <OptionBox
          title={`批准后立即发送（共 ${immediateCount} 封首封邮件）`}
          spokenTitle={`批准后立即发送，共 ${immediateCount} 封首封邮件`}
          hint="默认按规划时间发信；勾选后将对每位收件人的最早一封待审批邮件立即发信。"
          checked={sendImmediately}
          disabled={isBusy || !immediateCount}
          onToggle={() => store.setState({ dialog: { ...dialog, sendImmediately: !sendImmediately } })}
        />
      ) : null}
      {sendImmediately ? (
        <ExplanationCard
          title="为什么每位联系人只有 1 封会立即发送？"
          lines={[hasFollowUpEmails ? FOLLOW_UPS : ONE_EACH]}
        />
      ) : null}
      <p className={styles.tip}>{tip}</p>
      {isBusy ? (
        <p className={styles.busy}>
          <Spinner size={14} />
          正在批准…
        </p>
      ) : null}
    </ConfirmFrame>
  );
}
