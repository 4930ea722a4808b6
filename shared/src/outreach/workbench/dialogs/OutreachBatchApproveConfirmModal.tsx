import { awaitingApprovalSteps } from '../../approval/plan-steps';
import { stepFingerprint } from '../../approval/step-changes';
import type { OutreachPoolMember } from '../../model/member';
import { useBoard } from '../board/board-context';
import type { DialogOf } from '../board/dialog';
import { resolvePoolBatchApproveAction, type WorkbenchBatchJob } from '../model/batch-jobs';
import { ConfirmFrame, ExplanationCard, InfoCard, OptionBox } from './ConfirmFrame';
import styles from './confirm.module.css';
import { useConfirmedBatch } from './use-confirmed-batch';
import { useDialog } from './use-dialog';

/** What the batch would do with a company. */
const fingerprintOf = (member: OutreachPoolMember) =>
  [
    resolvePoolBatchApproveAction(member)?.action,
    ...awaitingApprovalSteps(member.plan).map(stepFingerprint),
  ].join();

/** Confirms the approval of everything pending at the selected companies. */
export function OutreachBatchApproveConfirmModal({ dialog }: { dialog: DialogOf<'batchApprove'> }) {
  const { store } = useBoard();
  const { isBusy, close } = useDialog();
  const runConfirmed = useConfirmedBatch();
  const { jobs, sendImmediately } = dialog;
  const count = (isCounted: (job: WorkbenchBatchJob) => boolean | undefined) =>
    new Set(jobs.filter(isCounted).flatMap(({ members }) => members.map(({ company_basic_id: id }) => id)))
      .size;
  const totalCount = count(() => true);
  const pausedCount = count(({ resumePaused }) => resumePaused);
  const takeoverCount = count(({ action }) => action === 'human_takeover');
  const returnCount = count(({ action }) => action === 'return_to_sea');
  const leaving = [
    takeoverCount ? `${takeoverCount} 家转人工接管` : '',
    returnCount ? `${returnCount} 家退回公海` : '',
  ].filter(Boolean);
  const confirmText = sendImmediately
    ? `${pausedCount ? '恢复' : '批准'}并立即发送`
    : pausedCount
      ? '恢复并批量批准'
      : '确认批量批准';
  return (
    <ConfirmFrame
      title={`批量批准（${totalCount} 家公司）`}
      lines={[
        pausedCount
          ? `其中 ${pausedCount} 家已暂停，将继续恢复后一并批准`
          : `将批准所选 ${totalCount} 家公司的全部待审批任务`,
      ]}
      busy={isBusy}
      busyText="提交中..."
      confirmText={confirmText}
      onCancel={close}
      onConfirm={() => {
        close();
        runConfirmed({
          jobs: jobs.map((job) => ({ ...job, sendImmediately })),
          fingerprintOf,
          skipReason: '计划有变动',
        });
      }}
    >
      <InfoCard title={sendImmediately ? '批量批准并错峰立即发送首封' : '按规划时间依次执行'}>
        <p>默认按各公司的触达规划时间由小助手发送；如需马上触达，可勾选下方选项。</p>
        {pausedCount ? (
          <p className={styles.note}>
            含 {pausedCount} 家公司当前处于触达暂停状态：继续将先自动恢复这些公司的触达。
          </p>
        ) : null}
        {leaving.length ? (
          <p className={styles.note}>按小助手的建议，{leaving.join('、')}，不再自动触达。</p>
        ) : null}
      </InfoCard>
      <OptionBox
        title="批准后立即发送每位收件人的首封邮件"
        hint="忽略规划时间与工作时间窗限制；不勾选则按原规划时间发送。"
        checked={sendImmediately}
        disabled={isBusy}
        onToggle={() => store.setState({ dialog: { ...dialog, sendImmediately: !sendImmediately } })}
      />
      {sendImmediately ? (
        <ExplanationCard
          title="为什么只立即发首封 & 为何依次间隔发出？"
          lines={[
            '• 同位联系人只有最早一封待审批邮件会立即发出，后续跟进邮件仍按规划时间推进，避免同日高频骚扰；',
            '• 多家公司会在后台每隔约 15 秒错峰发送一封，保护您的发信邮箱信誉（发出后不可撤回）。',
          ]}
        />
      ) : null}
    </ConfirmFrame>
  );
}
