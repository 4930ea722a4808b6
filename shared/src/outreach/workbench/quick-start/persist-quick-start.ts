import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { withoutSecrets } from '@/core/storage/without-secrets';
import type { QuickStart } from './create-quick-start';
import type { SavedQuickStart } from './state';

/** The name of a stored draft that the user is still editing, also while an assistant is created from an earlier version. */
const UNSENT = 'begun';
/** The name of a stored draft from which the service is creating an assistant. */
const SENT = 'sent';

/** Stores the draft on the device until an assistant is created from it, and restores it after a restart. */
export const persistQuickStart = (
  { store, restore: restoreDraft, syncFromOtherWindow, isIdle }: QuickStart,
  auth: StoreApi<AuthContextValue>,
  discard: () => void,
) =>
  persistUserDrafts<SavedQuickStart>(auth, 'quickstart', {
    restore({ [SENT]: sent, [UNSENT]: unsent }) {
      // Both exist if the user has begun a new draft in another window during the creation.
      if (sent) restoreDraft(sent);
      // The job and its key belong to the earlier version's assistant. This draft is for another one.
      if (unsent) restoreDraft(unsent.job ? { ...unsent, key: undefined, job: null } : unsent);
    },
    read: (): Record<string, SavedQuickStart> => {
      const { hasUnsubmittedDraft, draft, isFormOpen, isCapacityTouched, key, job, sent, replaced } =
        store.getState();
      if (!hasUnsubmittedDraft && !job) return {};
      const saved = withoutSecrets({ draft, isFormOpen, isCapacityTouched, sent, replaced, key, job });
      return { [hasUnsubmittedDraft ? UNSENT : SENT]: saved };
    },
    subscribe: store.subscribe,
    onRemoteChange(name, unsent) {
      // While the screen is closed, nothing is kept here: it restores the draft from the device when it opens.
      if (isIdle()) discard();
      else if (name === UNSENT) syncFromOtherWindow(unsent);
    },
  });
