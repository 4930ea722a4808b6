import { createContext, useContext, useState, type ReactNode } from 'react';
import { createStore, useStore } from 'zustand';
import { laterPart } from '@/platform/later-part';
import type { StoreHook } from '@/platform/store-context';
import { idleDesktopUpdate, type DesktopUpdateState } from './update-state';

const newStore = () => createStore(() => idleDesktopUpdate);
const DesktopUpdateContext = createContext(newStore());

/** May load late, as the host checks for updates only a few seconds after startup. */
const HostUpdates = laterPart(async () => (await import('./HostUpdates')).HostUpdates);

/** Provides the window's update state, which the host updates. */
export function DesktopUpdateProvider({ children }: { children?: ReactNode }) {
  const [store] = useState(newStore);
  return (
    <DesktopUpdateContext value={store}>
      {children}
      <HostUpdates store={store} />
    </DesktopUpdateContext>
  );
}

/** The update state, whole or through a selector; idle outside a provider. */
export const useDesktopUpdate = ((selector?: (state: DesktopUpdateState) => unknown) =>
  useStore(
    useContext(DesktopUpdateContext),
    selector ?? ((state) => state),
  )) as StoreHook<DesktopUpdateState>;
