import { createStore, type StoreApi } from 'zustand';
import type { PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPlanCard } from '../../model/plan';

/** What the user has begun with a step that waits for approval. */
export interface StepDraft extends PlanStepEdit {
  /** It is to go out at once. */
  isImmediate?: boolean;
  /** The text as it was when the user began to change it. */
  over?: Required<PlanStepEdit>;
  /** Whom it went to then, as `recipientOf` tells them apart. */
  to?: string;
}
/** By step. Only what the user has changed: everything else is shown as the service has it. */
export type PlanDrafts = Readonly<Record<string, StepDraft>>;

/** What the drafts of a plan are kept under. */
export const workflowOf = (plan: OutreachPlanCard | null | undefined): string =>
  plan?.workflow_id || `mission:${plan?.mission_id}`;

export interface StepDrafts {
  /** By workflow; that of a plan stays the same record while others are edited. */
  plans: Readonly<Record<string, PlanDrafts>>;
  /** The steps into whose text a picture is on its way, once for each picture, by workflow. */
  awaitingPicture: Readonly<Record<string, readonly string[]>>;
  notePicture: (workflowId: string, stepKey: string, isUploading: boolean) => void;
  change: (workflowId: string, stepKey: string, change: StepDraft) => void;
  forget: (workflowId: string, stepKeys: readonly string[]) => void;
}

export const isAwaitingPicture = ({ awaitingPicture }: StepDrafts): boolean =>
  Object.keys(awaitingPicture).length > 0;

/**
 * Lives above the cards: neither a poll, nor another page, nor a card of another kind takes away what was typed. It goes
 * when the step is decided.
 */
export const createStepDrafts = (): StoreApi<StepDrafts> =>
  createStore((set) => ({
    plans: {},
    awaitingPicture: {},
    notePicture: (workflowId, stepKey, isUploading) =>
      set(({ awaitingPicture: { [workflowId]: now = [], ...others } }) => {
        const next = isUploading ? [...now, stepKey] : now.toSpliced(now.indexOf(stepKey), 1);
        return { awaitingPicture: next.length ? { ...others, [workflowId]: next } : others };
      }),
    change: (workflowId, stepKey, change) =>
      set(({ plans }) => {
        const plan = plans[workflowId] ?? {};
        return { plans: { ...plans, [workflowId]: { ...plan, [stepKey]: { ...plan[stepKey], ...change } } } };
      }),
    forget: (workflowId, stepKeys) =>
      set(({ plans }) => {
        const kept = Object.entries(plans[workflowId] ?? {}).filter(([key]) => !stepKeys.includes(key));
        return { plans: { ...plans, [workflowId]: Object.fromEntries(kept) } };
      }),
  }));
