import type { StoreApi } from 'zustand';
import { persistDrafts } from '@/core/storage/persist-drafts';
import { isBlank } from '../../approval/step-edit';
import { hasPictureUpload, type PlanDrafts, type StepDraft, type StepDrafts } from './step-drafts';

/** Returns what is stored of a draft, if anything. The choice to send immediately is not: the user has to make it again. */
function storedPartOf({ isImmediate: _, ...draft }: StepDraft): StepDraft | undefined {
  // Emptying a text could not be undone after a restart, so the assistant's text returns instead.
  if (!draft.subject?.trim()) delete draft.subject;
  if (isBlank(draft.body ?? '')) delete draft.body;
  return draft.subject || draft.body ? draft : undefined;
}

const storedDraftsOf = (drafts: PlanDrafts): PlanDrafts =>
  Object.fromEntries(
    Object.entries(drafts).flatMap(([step, draft]) => {
      const stored = storedPartOf(draft);
      return stored ? [[step, stored] as const] : [];
    }),
  );

/** Restores the user's edits and stores them on the device from then on; returns a function to stop. */
export const persistStepDrafts = (
  { getState, setState, subscribe }: StoreApi<StepDrafts>,
  userId: string,
): (() => void) =>
  persistDrafts<PlanDrafts>({
    prefix: `steps_${userId}_`,
    restore: (found) => {
      const { plans, replace } = getState();
      for (const [workflow, drafts] of Object.entries(found))
        for (const [step, draft] of Object.entries(drafts))
          // Edits made meanwhile are newer.
          if (!plans[workflow]?.[step]) replace(workflow, step, draft);
    },
    read: () =>
      Object.fromEntries(
        Object.entries(getState().plans)
          .map(([workflow, drafts]) => [workflow, storedDraftsOf(drafts)] as const)
          .filter(([, stored]) => Object.keys(stored).length),
      ),
    subscribe,
    onRemoteChange: (workflow, drafts) =>
      setState(({ plans: { [workflow]: _, ...others } }) => ({
        plans: drafts ? { ...others, [workflow]: drafts } : others,
      })),
    // When its upload ends, a picture is added to the draft.
    isSending: () => hasPictureUpload(getState()),
  }).stop;
