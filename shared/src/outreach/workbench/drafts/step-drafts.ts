import { createStore, type StoreApi } from 'zustand';
import type { PlanStepEdit } from '../../approval/step-edit';

/** What the user has begun with a step that waits for approval. */
export interface StepDraft extends PlanStepEdit {
  /** It is to go out at once. */
  isImmediate?: boolean;
}
export interface StepDrafts {
  /** By `draftKey`. Only what the user has changed: everything else is shown as the service has it. */
  drafts: Readonly<Record<string, StepDraft>>;
  change: (key: string, change: StepDraft) => void;
  forget: (keys: readonly string[]) => void;
}

export const draftKey = (workflowId: string | undefined, stepKey: string): string =>
  `${workflowId ?? ''}:${stepKey}`;

/**
 * Lives above the cards: neither a poll, nor another page, nor a card of another kind takes away what was typed. It goes
 * when the step is decided, or with the outreach page.
 */
export const createStepDrafts = (): StoreApi<StepDrafts> =>
  createStore((set) => ({
    drafts: {},
    change: (key, change) =>
      set(({ drafts }) => ({ drafts: { ...drafts, [key]: { ...drafts[key], ...change } } })),
    forget: (keys) =>
      set(({ drafts }) =>
        keys.some((key) => key in drafts)
          ? { drafts: Object.fromEntries(Object.entries(drafts).filter(([key]) => !keys.includes(key))) }
          : {},
      ),
  }));
