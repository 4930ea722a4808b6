import type { StoreApi } from 'zustand';
import { keepEntries } from '@/core/storage/kept-entries';
import { dirtyStepEdits } from './edits';
import { isAwaitingPicture, type PlanDrafts, type StepDrafts } from './step-drafts';

const begunTexts = (drafts: PlanDrafts): PlanDrafts =>
  Object.fromEntries(
    Object.entries(dirtyStepEdits(drafts)).map(([key, edit]) => {
      const { over } = drafts[key] ?? {};
      return [key, { ...edit, ...(over ? { over } : {}) }];
    }),
  );

/**
 * Brings back the texts that a user had begun when they left outreach or the client, and keeps them on the device from then
 * on; gives the way to stop. Whether a mail is to go out at once is chosen anew.
 */
export const keepStepDrafts = (
  { getState, setState, subscribe }: StoreApi<StepDrafts>,
  userId: string,
): (() => void) =>
  keepEntries<PlanDrafts>({
    prefix: `steps_${userId}_`,
    // What was typed meanwhile is newer.
    restore: (found) => setState(({ plans }) => ({ plans: { ...found, ...plans } })),
    read: () =>
      Object.fromEntries(
        Object.entries(getState().plans)
          .map(([workflow, drafts]) => [workflow, begunTexts(drafts)] as const)
          .filter(([, texts]) => Object.keys(texts).length),
      ),
    subscribe,
    isSending: () => isAwaitingPicture(getState()),
  });
