import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The tabs of the profile dialog that other screens open by name. */
export type ProfileTab = 'profile' | 'outreachAccounts' | (string & {});

export interface ProfileSettingsModalProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  initialTab: ProfileTab;
}

interface ProfileModalState {
  isProfileModalOpen: boolean;
  initialTab: ProfileTab;
  openProfileModal(tab?: ProfileTab): void;
  closeProfileModal(): void;
}

const store = defineSimpleStore('a ProfileModalProvider', 'useProfileModal', () =>
  createStore<ProfileModalState>((set) => ({
    isProfileModalOpen: false,
    initialTab: 'profile',
    openProfileModal: (initialTab = 'profile') => set({ isProfileModalOpen: true, initialTab }),
    closeProfileModal: () => set({ isProfileModalOpen: false }),
  })),
);

/** Stores whether the profile dialog is open, and its initial tab. */
export const ProfileModalProvider = store.Provider;
export const useProfileModal = store.useContext;
/** For components that are also used outside the frame, where it returns null. */
export const useOptionalProfileModal = (): Pick<ProfileModalState, 'openProfileModal'> | null =>
  store.useOptionalStoreApi()?.getState() ?? null;
