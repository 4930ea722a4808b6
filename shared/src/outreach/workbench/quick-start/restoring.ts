import type { StoreApi } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { newKey, type createCreation } from './creation';
import { buildInitialDraft, type OutreachQuickStartDraft } from './draft';
import type { createDrafting } from './drafting';
import { findUsedDraft } from './find-used-draft';
import { readOldResult } from './old-creation';
import type { QuickStartProps, QuickStartState, SavedQuickStart } from './state';

/** After this time a creation started before a restart has ended, and its assistant may have been changed since. */
const MAX_CREATION_MS = 5 * 60 * 1000;

interface Dependencies {
  creation: ReturnType<typeof createCreation>;
  drafting: ReturnType<typeof createDrafting>;
  openForm: () => void;
  openFor: (companyIds: readonly number[]) => void;
}

/**
 * Returns an old draft with the reason why no assistant was created from it. Null if one was, undefined if that remains unknown.
 */
async function findUnused(
  jobId: string,
  saved: SavedQuickStart,
): Promise<{ text: string; draft: SavedQuickStart } | null | undefined> {
  const result = await readOldResult(jobId, saved.draft.agentName);
  if (!result) return undefined;
  if ('error' in result) return { text: `助手没有创建成功：${result.error}`, draft: saved };
  const { sent } = saved;
  if (!sent) return null;
  // An earlier version was used if only its response was lost. This one is for another assistant then.
  const used = await findUsedDraft(result.agentId, sent);
  if (used === sent.newest) return null;
  const text = used
    ? '助手用的是先提交的内容，之后写的没有用上'
    : '助手可能没有用上最后写的内容，请先查看助手';
  return { text, draft: { ...saved, key: newKey(), sent: null } };
}

/** Shows the drafts that `persist-quick-start.ts` reads from the device: after a restart, and when another window changes them. */
export function createRestoring(
  { getState: get, setState: set }: StoreApi<QuickStartState>,
  props: Readonly<QuickStartProps>,
  { creation, drafting, openForm, openFor }: Dependencies,
) {
  /** Whether a restored draft would replace nothing. */
  const isFree = () => get().phase === 'choose' && !get().hasUnsubmittedDraft;

  /** Restores a draft and continues its creation, unless the user has started a new one. */
  function restore(saved: SavedQuickStart): void {
    const { draft, isFormOpen, isCapacityTouched, key, job = null, sent = null, replaced = null } = saved;
    if (job && Date.now() - job.since > MAX_CREATION_MS) return void restoreIfFailed(job.id, saved);
    if (!isFree()) return;
    const current = get();
    /** Adds what is not stored: secrets, and fields that are newer than the draft. */
    const complete = (stored: OutreachQuickStartDraft) => deepPatch(current.draft, stored);
    set({
      phase: draft.source === 'manual' || isFormOpen ? 'choose' : 'preview',
      draft: complete(draft),
      replaced,
      hasUnsubmittedDraft: !job,
      isCapacityTouched,
      fullAutoConsent: 'unasked',
      key: key ?? current.key,
      job,
      sent: sent && { ...sent, newest: complete(sent.newest), earlier: sent.earlier.map(complete) },
    });
    if (isFormOpen) openForm();
    drafting.offerPendingUndo();
    if (job) void creation.resume(job.id);
    // The user may have opened the screen for certain companies.
    openFor(current.draft.companyBasicIds);
  }

  /** Removes a draft from those whose creation has an unknown result. */
  const settle = (jobId: string) =>
    set(({ unsettled: { [jobId]: _, ...others } }) => ({ unsettled: others }));

  /** Restores an old draft unless its assistant was created. Until that is known, it stays on the device. */
  async function restoreIfFailed(jobId: string, saved: SavedQuickStart): Promise<void> {
    set(({ unsettled }) => ({ unsettled: { ...unsettled, [jobId]: saved } }));
    const unused = await findUnused(jobId, saved);
    // Another window may have settled it.
    if (unused === undefined || props.isSignedOut() || !get().unsettled[jobId]) return;
    if (unused === null) return settle(jobId);
    const { text, draft } = unused;
    // The next start tries again.
    if (!isFree()) return showGlobalToast(`${text}。当时填写的内容已保留，现在这份创建后会再显示`, 'error');
    settle(jobId);
    restore({ ...draft, job: null });
    showGlobalToast(text, 'error');
  }

  /**
   * Shows the draft as another window has changed it, since typing here would overwrite those changes.
   * @param saved undefined if the draft was submitted there
   */
  function syncFromOtherWindow(saved: SavedQuickStart | undefined): void {
    const { phase } = get();
    if (creation.isRunning()) return;
    set(({ draft, hasUnsubmittedDraft }) => ({
      phase: 'choose',
      // `restore` opens it if it is open there.
      isFormOpen: false,
      hasUnsubmittedDraft: false,
      // `restore` adds what is not stored. The rest of this draft may have been removed in the other window.
      draft: hasUnsubmittedDraft
        ? { ...buildInitialDraft(props.userData), scheduleSettings: draft.scheduleSettings }
        : draft,
    }));
    // Without a key it is for another assistant than the one that is being created there.
    if (saved) restore({ key: newKey(), ...saved, job: null });
    else set({ draft: buildInitialDraft(props.userData), key: newKey(), sent: null });
    // The generated draft will replace this one, and a notice will offer to undo that.
    if (phase === 'generating') set({ phase });
  }

  return { restore, restoreIfFailed, settle, syncFromOtherWindow };
}
