import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The pages of the profile dialog that others open by name. */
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

/** Whether the profile dialog is open, and on which page. */
export const ProfileModalProvider = store.Provider;
export const useProfileModal = store.useContext;
/** For what is also drawn outside the frame: its operations, or null there. */
export const useOptionalProfileModal = (): ProfileModalState | null =>
  store.useOptionalStoreApi()?.getState() ?? null;
