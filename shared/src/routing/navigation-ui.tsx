import { useEffect } from 'react';
import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { Platform } from '@/platform/platform';
import {
  createAutoPopupEligibilityCounts,
  resolveAutoPopupClaim,
  type AutoPopupCounts,
  type AutoPopupSlot,
} from './auto-popup';
import { getWebModalOpenFromWindow, parseWebHashRoute } from './web-path';

/** Interface state that the layout and the screens share and none of them owns. */
export interface NavigationUIState {
  globalLoading: boolean;
  setGlobalLoading(on: boolean): void;
  setGlobalLoadingWithDelay(milliseconds: number): void;
  creditModalOpen: boolean;
  setCreditModalOpen(open: boolean): void;
  getCreditModalShouldOpenFromWindow(): boolean;
  invitationModalOpen: boolean;
  setInvitationModalOpen(open: boolean): void;
  getInvitationModalShouldOpenFromWindow(): boolean;
  notificationModalOpen: boolean;
  setNotificationModalOpen(open: boolean): void;
  casePreviewOpen: boolean;
  setCasePreviewOpen(open: boolean): void;
  /** What the update and points notices take of the page, in px. */
  noticesHeight: number;
  setNoticesHeight(height: number): void;
  membershipWebPreviewUrl: string | null;
  setMembershipWebPreviewUrl(url: string | null): void;
  autoPopupActive: AutoPopupSlot | null;
  registerAutoPopupEligibility(slot: AutoPopupSlot): () => void;
}

const CREDIT_PAGE = 'credit-modal';
const invitationAsked = (): boolean => Platform.OS === 'web' && getWebModalOpenFromWindow('invitation');

function creditModalAsked(): boolean {
  if (typeof window === 'undefined' || !getWebModalOpenFromWindow('credit')) return false;
  const shownRoute = parseWebHashRoute().split('?', 1)[0] ?? '';
  return !window.location.pathname.includes(CREDIT_PAGE) && !shownRoute.includes(CREDIT_PAGE);
}

export const createNavigationUIStore = () =>
  createStore<NavigationUIState>((set, get) => {
    let counts: AutoPopupCounts = createAutoPopupEligibilityCounts();
    const count = (slot: AutoPopupSlot, by: number) => {
      counts = { ...counts, [slot]: Math.max(0, counts[slot] + by) };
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
      creditModalOpen: false,
      setCreditModalOpen: (creditModalOpen) => set({ creditModalOpen }),
      getCreditModalShouldOpenFromWindow: creditModalAsked,
      invitationModalOpen: invitationAsked(),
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
        count(slot, 1);
        let registered = true;
        return () => {
          if (registered) count(slot, -1);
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

/** Whether a dialog that wants to open by itself may do so now. */
export function useAutoPopupSlot(slot: AutoPopupSlot, wanted: boolean): boolean {
  const register = useNavigationUIContext((state) => state.registerAutoPopupEligibility);
  const active = useNavigationUIContext((state) => state.autoPopupActive === slot);
  useEffect(() => (wanted ? register(slot) : undefined), [register, slot, wanted]);
  return wanted && active;
}
