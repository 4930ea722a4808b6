import type { StoreApi } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { newKey, type createCreation } from './creation';
import { buildInitialDraft, type OutreachQuickStartDraft } from './draft';
import type { createDrafting } from './drafting';
import type { QuickStartProps, QuickStartState, SavedQuickStart } from './state';

/** After this time a creation started before a restart has ended, and its assistant may have been changed since. */
const MAX_CREATION_MS = 5 * 60 * 1000;

interface Dependencies {
  creation: ReturnType<typeof createCreation>;
  drafting: ReturnType<typeof createDrafting>;
  openForm: () => void;
}

/** Shows the drafts that `persist-quick-start.ts` reads from the device: after a restart, and when another window changes them. */
export function createRestoring(
  { getState: get, setState: set }: StoreApi<QuickStartState>,
  props: Readonly<QuickStartProps>,
  { creation, drafting, openForm }: Dependencies,
) {
  /** Restores a draft and continues its creation, unless the user has started a new one. */
  function restore(saved: SavedQuickStart): void {
    const { draft, isFormOpen, isCapacityTouched, key, job = null, sent = null, replaced = null } = saved;
    const current = get();
    if (current.phase !== 'choose' || current.hasUnsubmittedDraft) return;
    if (job && Date.now() - job.since > MAX_CREATION_MS) return void restoreIfFailed(job.id, saved);
    /** Adds what is not stored: secrets, and fields that are newer than the draft. */
    const complete = (stored: OutreachQuickStartDraft) => deepPatch(current.draft, stored);
    set({
      phase: draft.source === 'manual' || isFormOpen ? 'choose' : 'preview',
      draft: complete(draft),
      replaced,
      hasUnsubmittedDraft: !job,
      isCapacityTouched,
      key: key ?? current.key,
      job,
      sent: sent && { ...sent, newest: complete(sent.newest), earlier: sent.earlier.map(complete) },
    });
    if (isFormOpen) openForm();
    drafting.offerPendingUndo();
    if (job) void creation.resume(job.id);
  }

  /** Restores the draft if the creation failed while the client was closed; otherwise the user would lose it. */
  async function restoreIfFailed(jobId: string, saved: SavedQuickStart): Promise<void> {
    const error = await creation.readError(jobId);
    if (error === null || props.isSignedOut()) return;
    restore({ ...saved, job: null });
    showGlobalToast(`助手没有创建成功：${error}`, 'error');
  }

  /**
   * Shows the draft as another window has changed it, since typing here would overwrite those changes.
   * @param saved undefined if the draft was submitted there
   */
  function syncFromOtherWindow(saved: SavedQuickStart | undefined): void {
    const { phase } = get();
    if ((phase !== 'choose' && phase !== 'preview') || creation.isRunning()) return;
    set({ phase: 'choose', hasUnsubmittedDraft: false });
    if (saved) restore({ ...saved, job: null });
    else set({ draft: buildInitialDraft(props.userData), key: newKey(), sent: null });
  }

  return { restore, syncFromOtherWindow };
}
