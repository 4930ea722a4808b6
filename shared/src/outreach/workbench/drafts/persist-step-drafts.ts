import type { StoreApi } from 'zustand';
import { persistDrafts } from '@/core/storage/persist-drafts';
import { withoutEmptied } from '../../approval/step-edit';
import { hasPictureUpload, type PlanDrafts, type StepDrafts } from './step-drafts';

/**
 * Leaves out the choice to send immediately, and emptied texts: after a restart, when undo is no longer possible, the assistant's text
 * is back.
 */
const storedDraftsOf = (drafts: PlanDrafts): PlanDrafts =>
  Object.fromEntries(
    Object.entries(drafts).flatMap(([step, draft]) => {
      const texts = withoutEmptied(draft);
      const { subject: _, body: __, isImmediate: ___, ...origin } = draft;
      return Object.keys(texts).length ? [[step, { ...texts, ...origin }] as const] : [];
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
    // An upload that ends later still changes its draft.
    isSending: () => hasPictureUpload(getState()),
  }).stop;
