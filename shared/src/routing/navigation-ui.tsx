import { useEffect } from 'react';
import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import {
  createAutoPopupEligibilityCounts,
  resolveAutoPopupClaim,
  type AutoPopupCounts,
  type AutoPopupSlot,
} from './auto-popup';
import { getWebModalOpenFromWindow, parseWebHashRoute } from './web-path';

/** Interface state shared by the layout and the screens. */
interface NavigationUIState {
  globalLoading: boolean;
  setGlobalLoading(on: boolean): void;
  /** Shows the loading overlay now and hides it after this time. */
  setGlobalLoadingWithDelay(milliseconds: number): void;
  /** The membership centre. Buttons of the desktop client open it as a web page instead (`membershipWebPreviewUrl`). */
  creditModalOpen: boolean;
  setCreditModalOpen(open: boolean): void;
  /** Whether the page's address requests the dialog. */
  getCreditModalShouldOpenFromWindow(): boolean;
  invitationModalOpen: boolean;
  setInvitationModalOpen(open: boolean): void;
  getInvitationModalShouldOpenFromWindow(): boolean;
  notificationModalOpen: boolean;
  setNotificationModalOpen(open: boolean): void;
  /** An example chat or a web page, opened from the empty chat. The collapsed sidebar makes room for it. */
  casePreviewOpen: boolean;
  setCasePreviewOpen(open: boolean): void;
  /** The height of the update and points notices, in px. */
  noticesHeight: number;
  setNoticesHeight(height: number): void;
  membershipWebPreviewUrl: string | null;
  setMembershipWebPreviewUrl(url: string | null): void;
  autoPopupActive: AutoPopupSlot | null;
  registerAutoPopupEligibility(slot: AutoPopupSlot): () => void;
}

const CREDIT_PAGE = 'credit-modal';
/** Never on the membership page, which shows the same content as the dialog. */
function isCreditModalRequested(): boolean {
  if (!getWebModalOpenFromWindow('credit')) return false;
  const route = parseWebHashRoute().split('?', 1)[0] ?? '';
  return !window.location.pathname.includes(CREDIT_PAGE) && !route.includes(CREDIT_PAGE);
}

export const createNavigationUIStore = () =>
  createStore<NavigationUIState>((set, get) => {
    let counts: AutoPopupCounts = createAutoPopupEligibilityCounts();
    const changeCount = (slot: AutoPopupSlot, by: number) => {
      counts = { ...counts, [slot]: counts[slot] + by };
      set({ autoPopupActive: resolveAutoPopupClaim(get().autoPopupActive, counts) });
    };
    return {
      globalLoading: false,
      setGlobalLoading: (globalLoading) => set({ globalLoading }),
      setGlobalLoadingWithDelay(milliseconds) {
        if (get().globalLoading) return;
        set({ globalLoading: true });
        setTimeout(() => set({ globalLoading: false }), milliseconds);
      },
      // If the address requests it, it opens once the user is signed in (`useSyncDialogsWithAddress`).
      creditModalOpen: false,
      setCreditModalOpen: (creditModalOpen) => set({ creditModalOpen }),
      getCreditModalShouldOpenFromWindow: isCreditModalRequested,
      invitationModalOpen: getWebModalOpenFromWindow('invitation'),
      setInvitationModalOpen: (invitationModalOpen) => set({ invitationModalOpen }),
      getInvitationModalShouldOpenFromWindow: () => getWebModalOpenFromWindow('invitation'),
      notificationModalOpen: false,
      setNotificationModalOpen: (notificationModalOpen) => set({ notificationModalOpen }),
      casePreviewOpen: false,
      setCasePreviewOpen: (casePreviewOpen) => set({ casePreviewOpen }),
      noticesHeight: 0,
      setNoticesHeight: (noticesHeight) => set({ noticesHeight }),
      membershipWebPreviewUrl: null,
      setMembershipWebPreviewUrl: (membershipWebPreviewUrl) => set({ membershipWebPreviewUrl }),
      autoPopupActive: null,
      registerAutoPopupEligibility(slot) {
        changeCount(slot, 1);
        let registered = true;
        return () => {
          if (registered) changeCount(slot, -1);
          registered = false;
        };
      },
    };
  });

const NavigationUIContext = defineAccountStore('a NavigationUIProvider', 'useNavigationUIContext', () => ({
  store: createNavigationUIStore(),
}));
export const NavigationUIProvider = NavigationUIContext.Provider;
export const useNavigationUIContext = NavigationUIContext.useContext;

/** Registers a dialog while it is eligible to open automatically. Returns whether it may open now. */
export function useAutoPopupSlot(slot: AutoPopupSlot, isEligible: boolean): boolean {
  const register = useNavigationUIContext((state) => state.registerAutoPopupEligibility);
  const active = useNavigationUIContext((state) => state.autoPopupActive === slot);
  useEffect(() => (isEligible ? register(slot) : undefined), [register, slot, isEligible]);
  return isEligible && active;
}
