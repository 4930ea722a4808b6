import { useState, type ReactNode } from 'react';
import { createStore, useStore } from 'zustand';
import { laterPart } from '@/platform/later-part';
import { createStoreContext, type StoreHook } from '@/platform/store-context';
import { idleDesktopUpdate, type DesktopUpdateState } from './update-state';

export { idleDesktopUpdate, type DesktopUpdateState } from './update-state';

const DesktopUpdateContext = createStoreContext<DesktopUpdateState>(
  'useDesktopUpdate has a state of its own without a provider',
);
const newStore = () => createStore(() => idleDesktopUpdate);
const idleStore = newStore();

/** May load late, as the host checks for updates only a few seconds after startup. */
const HostUpdates = laterPart(async () => (await import('./HostUpdates')).HostUpdates);

/** Provides the window's update state, which the host updates. */
export function DesktopUpdateProvider({ children }: { children?: ReactNode }) {
  const [store] = useState(newStore);
  return (
    <DesktopUpdateContext.Provider store={store}>
      {children}
      <HostUpdates store={store} />
    </DesktopUpdateContext.Provider>
  );
}

/** The update state, whole or through a selector; idle outside a provider. */
export const useDesktopUpdate = ((selector?: (state: DesktopUpdateState) => unknown) =>
  useStore(
    DesktopUpdateContext.useOptionalStoreApi() ?? idleStore,
    selector ?? ((state) => state),
  )) as StoreHook<DesktopUpdateState>;
