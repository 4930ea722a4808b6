import type { ApproveAllConfirmCopy } from '../../approval/approve-all';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import type { WorkbenchBatchJob } from '../model/batch-jobs';

/** The dialog open over the board, with its data. Form input is local to the dialog. */
export type BoardDialog =
  | {
      kind: 'approve';
      card: OutreachPlanCard;
      copy: ApproveAllConfirmCopy;
      edits: StepEdits;
      immediateStepKeys: string[];
      sendImmediately: boolean;
      /** Resume the paused company first. */
      resume: boolean;
      /** Approve only this step. */
      stepKey?: string;
    }
  | { kind: 'sendStep'; card: OutreachPlanCard; step: OutreachPlanStep }
  | { kind: 'sendCard'; card: OutreachPlanCard }
  | { kind: 'mailbox'; agentId: number; agentName: string | null }
  | { kind: 'takeover' | 'return'; members: OutreachPoolMember[]; isBatch: boolean }
  | {
      kind: 'batchApprove';
      jobs: WorkbenchBatchJob[];
      totalCount: number;
      pausedCount: number;
      sendImmediately: boolean;
    }
  | {
      kind: 'batchSend';
      members: OutreachPoolMember[];
      skippedCount: number;
      pausedCount: number;
      firstEmailCount: number;
      hasFollowUpEmails: boolean;
      resumePaused: boolean;
    }
  /** Resume a paused assistant. */
  | { kind: 'resume'; agentId: number }
  | { kind: 'filter' }
  | { kind: 'add'; agentId: number };
