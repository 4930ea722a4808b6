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
  onToggleSelect?: (member: OutreachPoolMember) => void;
  onOpenDetail?: (member: OutreachPoolMember) => void;
  onHumanTakeover?: (member: OutreachPoolMember) => void;
  onReturnToSea?: (member: OutreachPoolMember) => void;
  /** Opens the talk about a company's plan, with a first sentence for one step. */
  onAdjustPlan?: (member: OutreachPoolMember, preset?: string) => void;
  onPause?: (member: OutreachPoolMember) => void;
  onOpenEmailRecords?: (member: OutreachPoolMember, recordId: number | null) => void;
  onApproveAll?: (plan: OutreachPlanCard, edits: StepEdits, immediateStepKeys: string[]) => void;
  onApproveStep?: (
    plan: OutreachPlanCard,
    stepKey: string,
    edits: StepEdits,
    sendImmediately: boolean,
  ) => void;
  onCancelStep?: (plan: OutreachPlanCard, stepKey: string) => void;
  onSendStepNow?: (plan: OutreachPlanCard, step: OutreachPlanStep) => void;
  onSendCardNow?: (plan: OutreachPlanCard) => void;
  /** A card has decided on a proposal by itself: read the board again. */
  onResolved?: () => Promise<void> | void;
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
