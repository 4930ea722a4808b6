import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';
import type { StepEdits } from '../cards/props';
import type { WorkbenchBatchJob } from '../model/batch-jobs';

interface LeavingCompanies {
  members: OutreachPoolMember[];
  /** The assistant of a single company; null for a batch. */
  agentId: number | null;
}

/** The dialog open over the board, with its data. Other input is local to the dialog. */
export type BoardDialog =
  | {
      kind: 'approve';
      card: OutreachPlanCard;
      /** Approve only this step. */
      stepKey?: string;
      edits: StepEdits;
      /** The steps that are ticked on the card for immediate sending. */
      immediateStepKeys: string[];
      /** Send the step immediately, or the first mail to each contact. */
      sendImmediately: boolean;
    }
  | { kind: 'sendStep'; card: OutreachPlanCard; step: OutreachPlanStep }
  | { kind: 'sendCard'; card: OutreachPlanCard }
  | { kind: 'mailbox'; agentId: number; agentName: string | null }
  | ({ kind: 'takeover' } & LeavingCompanies)
  | ({ kind: 'return' } & LeavingCompanies)
  | { kind: 'batchApprove'; jobs: WorkbenchBatchJob[]; sendImmediately: boolean }
  | { kind: 'batchSend'; members: OutreachPoolMember[]; resumePaused: boolean }
  /** Resume a paused assistant. */
  | { kind: 'resume'; agentId: number }
  | { kind: 'filter' }
  | { kind: 'add'; agentId: number };
export type DialogOf<Kind extends BoardDialog['kind']> = Extract<BoardDialog, { kind: Kind }>;
