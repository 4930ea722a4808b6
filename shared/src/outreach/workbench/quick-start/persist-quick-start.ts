import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { withoutSecrets } from '@/core/storage/without-secrets';
import type { QuickStart } from './create-quick-start';
import type { SavedQuickStart } from './state';

// Names of the stored drafts.
const UNSENT = 'begun';
/** The service is creating an assistant from this one. */
const SENT = 'sent';

/** Stores the draft on the device until an assistant is created from it, and restores it after a restart. */
export const persistQuickStart = (
  { store, restore: restoreDraft, syncFromOtherWindow, isIdle }: QuickStart,
  auth: StoreApi<AuthContextValue>,
  discard: () => void,
) =>
  persistUserDrafts<SavedQuickStart>(auth, 'quickstart', {
    restore({ [SENT]: sent, [UNSENT]: unsent }) {
      if (sent) restoreDraft(sent);
      // With a job, it was edited while an earlier version was being created, so it needs its own key.
      if (unsent) restoreDraft(unsent.job ? { ...unsent, key: undefined, job: null } : unsent);
    },
    read: (): Record<string, SavedQuickStart> => {
      const { hasUnsubmittedDraft, draft, isFormOpen, isCapacityTouched, key, job, sent, replaced } =
        store.getState();
      if (!hasUnsubmittedDraft && !job) return {};
      const entry = { ...withoutSecrets({ draft, isFormOpen, isCapacityTouched, sent, replaced }), key, job };
      return { [hasUnsubmittedDraft ? UNSENT : SENT]: entry };
    },
    subscribe: store.subscribe,
    onRemoteChange(name, unsent) {
      // The next start of the screen restores it from the device.
      if (isIdle()) discard();
      else if (name === UNSENT) syncFromOtherWindow(unsent);
    },
  });
