import { withoutSecrets } from '@/agents/model/unsaved';
import { keepEntries } from '@/core/storage/kept-entries';
import type { QuickStart } from './create-quick-start';
import type { BegunQuickStart } from './state';

const ONLY = 'begun';

/**
 * Keeps on the device what a user has written for an assistant that the service does not have yet, and brings it back; gives the
 * way to stop.
 */
export const keepQuickStart = ({ store, takeUp }: QuickStart, userId: string): (() => void) =>
  keepEntries<BegunQuickStart>({
    prefix: `quickstart_${userId}_`,
    restore: ({ [ONLY]: begun }) => begun && takeUp(begun),
    read: (): Record<string, BegunQuickStart> => {
      const { isUnsent, draft, isFormOpen, isCapacityTouched } = store.getState();
      return isUnsent ? { [ONLY]: withoutSecrets({ draft, isFormOpen, isCapacityTouched }) } : {};
    },
    subscribe: store.subscribe,
  });
