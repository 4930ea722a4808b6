import { useEffect, useState, type ReactNode } from 'react';
import { createStore, useStore } from 'zustand';
import { createStoreContext, type StoreHook } from '@/platform/store-context';
import {
  createDesktopUpdateStore,
  followHostUpdates,
  idleDesktopUpdate,
  type DesktopUpdateState,
} from './update-state';

export { idleDesktopUpdate, type DesktopUpdateState } from './update-state';

const context = createStoreContext<DesktopUpdateState>(
  'useDesktopUpdate has a state of its own without a provider',
);
const idleStore = createStore(() => idleDesktopUpdate);

/** Keeps the window's one update state, fed by the host. */
export function DesktopUpdateProvider({ children }: { children?: ReactNode }) {
  const [store] = useState(createDesktopUpdateStore);
  useEffect(() => followHostUpdates(store), [store]);
  return <context.Provider store={store}>{children}</context.Provider>;
}

/** The update state, whole or through a selector; idle where no provider is. */
export const useDesktopUpdate = ((selector?: (state: DesktopUpdateState) => unknown) =>
  useStore(
    context.useOptionalStoreApi() ?? idleStore,
    selector ?? ((state) => state),
  )) as StoreHook<DesktopUpdateState>;
