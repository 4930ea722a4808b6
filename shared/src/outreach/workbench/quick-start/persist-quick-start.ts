import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { withoutSecrets } from '@/core/storage/without-secrets';
import type { QuickStart } from './create-quick-start';
import type { SavedQuickStart } from './state';

/** The name of a stored draft that the user is still editing, also while an assistant is created from an earlier version. */
const UNSENT = 'begun';
/** The name of a stored draft from which the service is creating an assistant, or has failed to while `UNSENT` was in use. */
const SENT = 'sent';

/**
 * Stores the draft on the device until an assistant is created from it, and restores it after a restart. The `unsettled` ones are
 * stored under the ids of their jobs.
 */
export const persistQuickStart = (
  { store, restore: restoreDraft, restoreIfFailed, settle, syncFromOtherWindow, isIdle }: QuickStart,
  auth: StoreApi<AuthContextValue>,
  discard: () => void,
) => {
  /** Begun in another window during the creation. Stays on the device until this window's draft is done. */
  let next: SavedQuickStart | undefined;
  return persistUserDrafts<SavedQuickStart>(auth, 'quickstart', {
    restore({ [SENT]: sent, [UNSENT]: unsent, ...unsettled }) {
      for (const [jobId, old] of Object.entries(unsettled)) void restoreIfFailed(jobId, old);
      if (sent) restoreDraft(sent);
      const { hasUnsubmittedDraft, job } = store.getState();
      if (sent && (hasUnsubmittedDraft || job)) next = unsent;
      else if (unsent) restoreDraft(unsent);
    },
    read: (): Record<string, SavedQuickStart> => {
      const {
        hasUnsubmittedDraft,
        draft,
        isFormOpen,
        isCapacityTouched,
        key,
        job,
        sent,
        replaced,
        unsettled,
      } = store.getState();
      const others: Record<string, SavedQuickStart> = withoutSecrets(
        next ? { ...unsettled, [UNSENT]: next } : unsettled,
      );
      if (!hasUnsubmittedDraft && !job) return others;
      const saved = withoutSecrets({ draft, isFormOpen, isCapacityTouched, sent, replaced });
      // The job and its key belong to the earlier version's assistant. An edited draft is for another one.
      const creation = hasUnsubmittedDraft && job ? { job: null } : { key, job };
      return { ...others, [hasUnsubmittedDraft && !next ? UNSENT : SENT]: { ...saved, ...creation } };
    },
    subscribe: store.subscribe,
    onRemoteChange(name, unsent) {
      // While the screen is closed, nothing is kept here: it restores the draft from the device when it opens.
      if (isIdle()) return discard();
      if (name !== UNSENT) return unsent ? undefined : settle(name);
      const { hasUnsubmittedDraft, job } = store.getState();
      if (job && !hasUnsubmittedDraft) next = unsent;
      else if (!next) syncFromOtherWindow(unsent);
    },
  });
};
