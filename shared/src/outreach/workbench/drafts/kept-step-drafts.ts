import type { StoreApi } from 'zustand';
import { persistDrafts } from '@/core/storage/persist-drafts';
import { writtenTexts } from '../../approval/step-edit';
import { dirtyStepEdits } from './edits';
import { isAwaitingPicture, type PlanDrafts, type StepDrafts } from './step-drafts';

const begunTexts = (drafts: PlanDrafts): PlanDrafts =>
  Object.fromEntries(
    Object.entries(dirtyStepEdits(drafts)).flatMap(([key, edit]) => {
      const { over, to } = drafts[key] ?? {};
      // Whoever comes back to an emptied mail finds the assistant's again: undoing has ended with the page.
      const texts = writtenTexts(edit);
      return Object.keys(texts).length
        ? [[key, { ...texts, ...(over ? { over } : {}), ...(to ? { to } : {}) }] as const]
        : [];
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
  persistDrafts<PlanDrafts>({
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
    onRemoteChange: (workflow, drafts) =>
      setState(({ plans: { [workflow]: _, ...others } }) => ({
        plans: drafts ? { ...others, [workflow]: drafts } : others,
      })),
    isSending: () => isAwaitingPicture(getState()),
  }).stop;
