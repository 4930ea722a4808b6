import { trimmedText } from '@/platform/read-value';
import type { OutreachPoolMember } from '../../model/member';
import type { PoolBatchAction } from '../../model/pool-batch';
import type { OutreachReviewKind } from '../../model/review';
import { isMemberPausedForSendNow } from '../../approval/sendable-mails';
import { hasAwaitingApprovalStep } from './pool-status';

const DEFAULT_RETURN_TO_SEA_REASON = '批准退回公海建议';

/** One action for many companies. */
export interface WorkbenchBatchJob {
  action: PoolBatchAction;
  /** The verb used in the progress and result texts. */
  label: string;
  members: OutreachPoolMember[];
  reason?: string;
  companyTagIds?: number[];
  resumePaused?: boolean;
  sendImmediately?: boolean;
  /**
   * Re-reads an assistant's companies just before its request goes out, which may be minutes after the confirmation.
   * Returns those that are unchanged; null if they could not be read.
   */
  filterUnchanged?: (agentId: number, companyIds: readonly number[]) => Promise<readonly number[] | null>;
}
type PoolBatchApproveAction = Omit<WorkbenchBatchJob, 'members'>;

/** The action that "approve" triggers for a company; null if nothing is pending. */
export function resolvePoolBatchApproveAction(member: OutreachPoolMember): PoolBatchApproveAction | null {
  const reviewOf = (target: OutreachReviewKind) => member.reviews?.find(({ kind }) => kind === target);
  if (reviewOf('outreach_pool_fill')) return { action: 'confirm_enroll', label: '确认入池' };
  if (reviewOf('outreach_complete')) return { action: 'human_takeover', label: '人工接管' };
  const returning = reviewOf('outreach_reject');
  if (returning) {
    const { summary, suggestion } = returning.payload ?? {};
    const reason = trimmedText(summary) || trimmedText(suggestion) || DEFAULT_RETURN_TO_SEA_REASON;
    return { action: 'return_to_sea', label: '退回公海', reason };
  }
  if (!hasAwaitingApprovalStep(member)) return null;
  return isMemberPausedForSendNow(member)
    ? { action: 'approve', label: '恢复并批准', resumePaused: true }
    : { action: 'approve', label: '批准' };
}

/** Groups companies that share action, reason and `resumePaused` into one job each; leaves out those with nothing pending. */
export function groupPoolBatchApproveJobs(members: readonly OutreachPoolMember[]): WorkbenchBatchJob[] {
  const jobs = new Map<string, WorkbenchBatchJob>();
  for (const member of members) {
    const action = resolvePoolBatchApproveAction(member);
    if (!action) continue;
    const key = JSON.stringify(action);
    const job = jobs.get(key);
    if (job) job.members.push(member);
    else jobs.set(key, { ...action, members: [member] });
  }
  return [...jobs.values()];
}

interface SelectedOfAgent {
  agentId: number;
  members: OutreachPoolMember[];
  companyIds: number[];
}
/** Splits a selection by assistant, since a batch request covers only one. */
export function groupSelectedMembersByAgent(members: readonly OutreachPoolMember[]): SelectedOfAgent[] {
  const groups = new Map<number, OutreachPoolMember[]>();
  for (const member of members) {
    const id = Number(member.agent_id);
    if (id > 0) groups.set(id, [...(groups.get(id) ?? []), member]);
  }
  return [...groups].map(([agentId, own]) => ({
    agentId,
    members: own,
    companyIds: own.map(({ company_basic_id }) => company_basic_id),
  }));
}
