import type { OutreachPoolMember } from '../../model/member';
import type { PoolBatchAction } from '../../model/pool-batch';
import type { OutreachReviewKind } from '../../model/review';
import { cleanMessage } from './confirm-outcome';
import { hasAwaitingApprovalStep, isPoolMemberPaused } from './pool-status';

const DEFAULT_RETURN_TO_SEA_REASON = '批准退回公海建议';

/** One action for many companies. */
export interface WorkbenchBatchJob {
  action: PoolBatchAction;
  /** The verb that progress and outcome are told with. */
  label: string;
  members: OutreachPoolMember[];
  reason?: string;
  companyTagIds?: number[];
  resumePaused?: boolean;
  sendImmediately?: boolean;
  /** Those of an assistant's companies whom it still fits when their turn comes, minutes later; null: nobody knows. */
  stillFits?: (agentId: number, companyIds: readonly number[]) => Promise<readonly number[] | null>;
}
type PoolBatchApproveAction = Omit<WorkbenchBatchJob, 'members'>;

/** What "approve" means for a company; null when nothing of it waits for the user. */
export function resolvePoolBatchApproveAction(member: OutreachPoolMember): PoolBatchApproveAction | null {
  const reviewOf = (wanted: OutreachReviewKind) => member.reviews?.find(({ kind }) => kind === wanted);
  if (reviewOf('outreach_pool_fill')) return { action: 'confirm_enroll', label: '确认入池' };
  if (reviewOf('outreach_complete')) return { action: 'human_takeover', label: '人工接管' };
  const returning = reviewOf('outreach_reject');
  if (returning) {
    const { summary, suggestion } = returning.payload ?? {};
    const reason = cleanMessage(summary) || cleanMessage(suggestion) || DEFAULT_RETURN_TO_SEA_REASON;
    return { action: 'return_to_sea', label: '退回公海', reason };
  }
  if (!hasAwaitingApprovalStep(member)) return null;
  return isPoolMemberPaused(member)
    ? { action: 'approve', label: '恢复并批准', resumePaused: true }
    : { action: 'approve', label: '批准' };
}

/** Companies with the same action, reason and need to be resumed go together. */
export function groupPoolBatchApproveJobs(members: readonly OutreachPoolMember[]): {
  jobs: WorkbenchBatchJob[];
  skipped: OutreachPoolMember[];
} {
  const jobs = new Map<string, WorkbenchBatchJob>();
  const skipped: OutreachPoolMember[] = [];
  for (const member of members) {
    const action = resolvePoolBatchApproveAction(member);
    if (!action) {
      skipped.push(member);
      continue;
    }
    const key = [action.action, action.reason ?? '', action.resumePaused ? 'resume' : ''].join('::');
    const job = jobs.get(key);
    if (job) job.members.push(member);
    else jobs.set(key, { ...action, members: [member] });
  }
  return { jobs: [...jobs.values()], skipped };
}
