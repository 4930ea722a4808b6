import type { ApproveAllConfirmCopy } from '../../approval/approve-all';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import type { WorkbenchBatchJob } from '../model/batch-jobs';

/** The one dialog that is open over the board, with all that it needs. What the user fills in is its own. */
export type BoardDialog =
  | {
      kind: 'approve';
      card: OutreachPlanCard;
      copy: ApproveAllConfirmCopy;
      edits: StepEdits;
      immediateStepKeys: string[];
      sendImmediately: boolean;
      /** The company is paused: it is resumed first. */
      resume: boolean;
      /** Only this step. */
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
  /** An assistant that rests is to go on. */
  | { kind: 'resume'; agentId: number }
  | { kind: 'filter' }
  | { kind: 'add'; agentId: number };
