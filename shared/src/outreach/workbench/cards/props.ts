import type { PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../../model/plan';

/** The user's edits by step key; contains only changed fields. */
export type StepEdits = Record<string, PlanStepEdit>;

/** Callbacks of the cards. The board creates the object once, so that cards re-render only when their own data changes. */
export interface CardActions {
  onToggleSelect: (member: OutreachPoolMember) => void;
  onOpenDetail: (member: OutreachPoolMember) => void;
  onHumanTakeover: (member: OutreachPoolMember) => void;
  onReturnToSea: (member: OutreachPoolMember) => void;
  /** Opens the chat about a company's plan, optionally with a prefilled message. Missing for colleagues' assistants. */
  onAdjustPlan?: ((member: OutreachPoolMember, preset?: string) => void) | undefined;
  onPause: (member: OutreachPoolMember) => void;
  onOpenEmailRecords: (member: OutreachPoolMember, recordId: number | null) => void;
  onApproveAll: (plan: OutreachPlanCard, edits: StepEdits, immediateStepKeys: string[]) => void;
  onApproveStep: (
    plan: OutreachPlanCard,
    stepKey: string,
    edits: StepEdits,
    sendImmediately: boolean,
  ) => void;
  onCancelStep: (plan: OutreachPlanCard, stepKey: string) => void;
  onSendStepNow: (plan: OutreachPlanCard, step: OutreachPlanStep) => void;
  onSendCardNow: (plan: OutreachPlanCard) => void;
  /** Called after a card has handled a proposal itself, to reload the board. */
  onResolved: () => Promise<void> | void;
}

export interface PoolCardProps {
  member: OutreachPoolMember;
  /** The assistant whose list contains the card. */
  agentId: number;
  actions: CardActions;
  /** The user may not operate the assistant. */
  readOnly: boolean;
  /** Selected for a batch. */
  checked: boolean;
  /** Its details are open next to the board. */
  highlighted: boolean;
  /** Status in the running batch. */
  batchStatus: string | undefined;
  /** Key of the running action, see `busy-key.ts`; empty: none. */
  busyKey: string;
}
