import type { StoreApi } from 'zustand';
import { withoutSecrets } from '@/agents/model/unsaved';
import type { AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import type { QuickStart } from './create-quick-start';
import type { BegunQuickStart } from './state';

const BEGUN = 'begun';
/** The service is making an assistant of it. */
const SENT = 'sent';

/**
 * Keeps on the device what a user has written for an assistant that the service does not have yet, and brings it back; gives the
 * way to stop.
 */
export const keepQuickStart = (
  { store, takeUp, followWindow, isIdle }: QuickStart,
  auth: StoreApi<AuthContextValue>,
  forget: () => void,
) =>
  persistUserDrafts<BegunQuickStart>(auth, 'quickstart', {
    restore({ [SENT]: sent, [BEGUN]: begun }) {
      if (sent) takeUp(sent);
      // Written while an assistant was being created of an earlier draft: it needs a key of its own.
      if (begun) takeUp(begun.job ? { ...begun, key: undefined, job: null } : begun);
    },
    read: (): Record<string, BegunQuickStart> => {
      const { isUnsent, draft, isFormOpen, isCapacityTouched, key, job, sent } = store.getState();
      if (!isUnsent && !job) return {};
      const entry = { ...withoutSecrets({ draft, isFormOpen, isCapacityTouched, sent }), key, job };
      return { [isUnsent ? BEGUN : SENT]: entry };
    },
    subscribe: store.subscribe,
    onRemoteChange(name, begun) {
      // The next opening takes it from the device.
      if (isIdle()) forget();
      else if (name === BEGUN) followWindow(begun);
    },
  });
