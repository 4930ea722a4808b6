import { createStore, type StoreApi } from 'zustand';
import type { PlanStepEdit } from '../../approval/step-edit';
import type { OutreachPlanCard } from '../../model/plan';

/** The mail as it was when the user started editing it. */
interface DraftOrigin {
  /** The original text, over which the user has written. */
  over: Required<PlanStepEdit>;
  /** As returned by `recipientOf`. */
  to: string;
  company: readonly [agentId: number, companyId: number];
}
/** The user's edits to a step that awaits approval. Stored on the device, so fields keep their names. */
export interface StepDraft extends PlanStepEdit, Partial<DraftOrigin> {
  /** Send immediately after the approval. */
  isImmediate?: boolean;
  /** Approved or cancelled on this device, but not yet on the board. */
  isDecided?: boolean;
}
/** Drafts by step key; contain only changed fields. */
export type PlanDrafts = Readonly<Record<string, StepDraft>>;

/**
 * Removes texts that the user has changed back, so that the step shows the service's newest text again. If none is left,
 * only the choice to send immediately stays.
 */
function withoutUnchanged({ subject, body, isImmediate, ...aboutTexts }: StepDraft): StepDraft {
  const { over: original } = aboutTexts;
  const texts = {
    ...(subject === undefined || subject === original?.subject ? {} : { subject }),
    ...(body === undefined || body === original?.body ? {} : { body }),
  };
  return {
    ...(isImmediate === undefined ? {} : { isImmediate }),
    ...(Object.keys(texts).length ? { ...texts, ...aboutTexts } : {}),
  };
}

/** The key under which a plan's drafts are stored. */
export const draftKeyOf = (plan: OutreachPlanCard | null | undefined): string =>
  plan?.workflow_id || `mission:${plan?.mission_id}`;

export interface StepDrafts {
  /** Drafts by workflow. A plan's object stays the same while others are edited. */
  plans: Readonly<Record<string, PlanDrafts>>;
  /** Step keys with running picture uploads, once per picture, by workflow. */
  pictureUploads: Readonly<Record<string, readonly string[]>>;
  setPictureUploading: (workflowId: string, stepKey: string, isUploading: boolean) => void;
  change: (workflowId: string, stepKey: string, change: StepDraft) => void;
  replace: (workflowId: string, stepKey: string, draft: StepDraft) => void;
  discard: (workflowId: string, stepKeys: readonly string[]) => void;
}

export const hasPictureUpload = ({ pictureUploads }: StepDrafts): boolean =>
  Object.keys(pictureUploads).length > 0;

/**
 * Stored outside the cards, so that edits survive polling, page changes and a change of the card's type. They are removed
 * when the step is approved or cancelled.
 */
export const createStepDrafts = (): StoreApi<StepDrafts> =>
  createStore((set, get) => ({
    plans: {},
    pictureUploads: {},
    setPictureUploading: (workflowId, stepKey, isUploading) =>
      set(({ pictureUploads: { [workflowId]: uploads = [], ...others } }) => {
        const next = isUploading ? [...uploads, stepKey] : uploads.toSpliced(uploads.indexOf(stepKey), 1);
        return { pictureUploads: next.length ? { ...others, [workflowId]: next } : others };
      }),
    change: (workflowId, stepKey, change) =>
      get().replace(workflowId, stepKey, { ...get().plans[workflowId]?.[stepKey], ...change }),
    replace: (workflowId, stepKey, draft) =>
      set(({ plans }) => ({
        plans: { ...plans, [workflowId]: { ...plans[workflowId], [stepKey]: withoutUnchanged(draft) } },
      })),
    discard: (workflowId, stepKeys) =>
      set(({ plans }) => {
        const remaining = Object.entries(plans[workflowId] ?? {}).filter(([key]) => !stepKeys.includes(key));
        return { plans: { ...plans, [workflowId]: Object.fromEntries(remaining) } };
      }),
  }));
