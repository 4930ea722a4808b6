import type { PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';

/** The user's own texts by step; only what was changed. */
export type StepEdits = Record<string, PlanStepEdit>;

/**
 * What the cards ask of the board. A missing one hides its button. The board makes the record once for all cards, so that
 * a card is drawn anew only when something of its own has changed.
 */
export interface CardActions {
  toggleSelect?: (member: OutreachPoolMember) => void;
  openDetail?: (member: OutreachPoolMember) => void;
  takeOver?: (member: OutreachPoolMember) => void;
  returnToSea?: (member: OutreachPoolMember) => void;
  /** Opens the talk about a company's plan, with a first sentence for one step. */
  adjustPlan?: (member: OutreachPoolMember, preset?: string) => void;
  togglePause?: (member: OutreachPoolMember) => void;
  openEmailRecords?: (member: OutreachPoolMember, recordId: number | null) => void;
  approveAll?: (plan: OutreachPlanCard, edits: StepEdits, immediateStepKeys: string[]) => void;
  approveStep?: (plan: OutreachPlanCard, stepKey: string, edits: StepEdits, sendImmediately: boolean) => void;
  cancelStep?: (plan: OutreachPlanCard, stepKey: string) => void;
  sendStepNow?: (plan: OutreachPlanCard, step: OutreachPlanStep) => void;
  sendCardNow?: (plan: OutreachPlanCard) => void;
  /** A card has decided on a proposal by itself: read the board again. */
  resolved?: () => Promise<void> | void;
}

export interface PoolCardProps {
  member: OutreachPoolMember;
  /** The assistant in whose list it stands. */
  agentId: number;
  act: CardActions;
  /** The user may not operate the assistant. */
  readOnly?: boolean;
  checked?: boolean;
  selectDisabled?: boolean;
  /** Its details are open beside the board. */
  highlighted?: boolean;
  /** How the batch that works on it stands. */
  batchStatus?: string | undefined;
  /** What the board is doing, in the form of `busy-key.ts`; empty: nothing. */
  busyKey?: string;
}
